namespace Authoring.Myology;

/// <summary>
/// Finds where nodes come to rest that are tied to one another and to places of their own: a sparse symmetric system, solved by a
/// skyline Cholesky factorisation. It is quick when linked nodes have near numbers.
/// </summary>
internal sealed class Springs
{
    private readonly Link[][] links;

    /// <summary>Each row of the lower factor, from its first column that is not zero to the diagonal.</summary>
    private readonly double[][] rows;

    public Springs(Link[][] links)
    {
        this.links = links;
        rows = [.. links.Select((own, i) => new double[i + 1 - own.Aggregate(i, (first, link) => Math.Min(first, link.To))])];
    }

    /// <param name="ties">How strongly each node is tied to its own place.</param>
    public void Factor(ReadOnlySpan<float> ties)
    {
        for (int i = 0; i < rows.Length; i++)
        {
            double[] row = rows[i];
            int first = First(i);
            Array.Clear(row);
            row[^1] = ties[i];
            foreach (Link link in links[i])
            {
                row[^1] += link.Stiffness;
                if (link.To < i)
                    row[link.To - first] = -link.Stiffness;
            }
            for (int j = first; j <= i; j++)
            {
                int from = Math.Max(first, First(j));
                double rest = row[j - first] - Dot(row.AsSpan(from - first, j - from), rows[j].AsSpan(from - First(j), j - from));
                row[j - first] = j < i ? rest / rows[j][^1] : Math.Sqrt(rest);
            }
        }
    }

    /// <summary>Turns the forces on the nodes into their shifts.</summary>
    public void Solve(Span<Vector3> values)
    {
        for (int i = 0; i < rows.Length; i++)
        {
            (double[] row, int first, Vector3 sum) = (rows[i], First(i), values[i]);
            for (int j = 0; j < row.Length - 1; j++)
                sum -= values[first + j] * (float)row[j];
            values[i] = sum / (float)row[^1];
        }
        for (int i = rows.Length - 1; i >= 0; i--)
        {
            (double[] row, int first) = (rows[i], First(i));
            Vector3 value = values[i] /= (float)row[^1];
            for (int j = 0; j < row.Length - 1; j++)
                values[first + j] -= value * (float)row[j];
        }
    }

    private static double Dot(ReadOnlySpan<double> one, ReadOnlySpan<double> other)
    {
        (Vector<double> sums, int i) = (default, 0);
        for (; i + Vector<double>.Count <= one.Length; i += Vector<double>.Count)
            sums += new Vector<double>(one[i..]) * new Vector<double>(other[i..]);
        double sum = Vector.Sum(sums);
        for (; i < one.Length; i++)
            sum += one[i] * other[i];
        return sum;
    }

    private int First(int row) => row + 1 - rows[row].Length;
}
