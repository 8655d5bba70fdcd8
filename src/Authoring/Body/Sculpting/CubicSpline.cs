namespace Authoring.Body.Sculpting;

/// <summary>The least bent function that takes given values at scattered sites: a weighted sum of cubed distances, and a linear part.</summary>
public static class CubicSpline
{
    /// <summary>One weight for each site, then one for each coordinate, then the constant.</summary>
    public static double[] Weights(double[][] sites, double[] values)
    {
        int count = sites.Length, size = count + sites[0].Length + 1;
        double[][] rows = [.. Enumerable.Range(0, size).Select(_ => new double[size + 1])];
        for (int i = 0; i < count; i++)
        {
            for (int j = 0; j < count; j++)
                rows[i][j] = Math.Pow(sites[i].Zip(sites[j], (a, b) => (a - b) * (a - b)).Sum(), 1.5);
            foreach ((int index, double term) in sites[i].Append(1).Index())
                rows[i][count + index] = rows[count + index][i] = term;
            rows[i][^1] = values[i];
        }
        return Solve(rows);
    }

    /// <summary>Gauss-Jordan elimination; the last column is the right-hand side.</summary>
    private static double[] Solve(double[][] rows)
    {
        for (int column = 0; column < rows.Length; column++)
        {
            int best = Enumerable.Range(column, rows.Length - column).MaxBy(row => Math.Abs(rows[row][column]));
            (rows[column], rows[best]) = (rows[best], rows[column]);
            double[] pivot = rows[column];
            if (Math.Abs(pivot[column]) < 1e-12)
                throw new FormatException("A landmark is given twice, or they are too few to span the form.");
            foreach (double[] row in rows.Where(row => row != pivot))
            {
                double share = row[column] / pivot[column];
                for (int i = column; i < row.Length; i++)
                    row[i] -= share * pivot[i];
            }
        }
        return [.. rows.Select((row, i) => row[^1] / row[i])];
    }
}
