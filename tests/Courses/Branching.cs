namespace Courses;

/// <summary>Whether the trees of vessels and nerves hang together, and fork where branches.tsv says.</summary>
public static class Branching
{
    public static IEnumerable<string> WrongForks(Anatomy body)
    {
        HashSet<(BodyPart, BodyPart)> joined = [.. Joints(body).Select(joint => (joint.From.Part, joint.To.Part))];
        foreach (TableRow row in body.Tables.Rows("branches"))
        {
            HashSet<BodyPart> trunks = body.Tables.Leaves(row["trunk"]);
            foreach (BodyPart branch in body.Tables.Leaves(row["branches"]).Except(trunks).Where(branch => !trunks.Any(trunk => joined.Contains((branch, trunk)))))
                yield return $"{branch.Label} does not touch {row["trunk"]}";
        }
    }

    /// <summary>The tubes from which no way leads to the heart, the portal vein, the brain or the spinal cord: the thickest of each island.
    /// So is one that only bears branches, and itself begins and ends beside what it should spring from.</summary>
    public static IEnumerable<string> LooseTubes(Anatomy body)
    {
        ILookup<Obstacle, Obstacle> joined = Joints(body).ToLookup(joint => joint.From, joint => joint.To);
        HashSet<Obstacle> reached = [];
        void Spread(Obstacle from)
        {
            if (reached.Add(from))
                foreach (Obstacle next in joined[from])
                    Spread(next);
        }

        foreach (Obstacle root in body.Obstacles.Where(IsRoot))
            Spread(root);
        foreach (Course course in body.Courses.Where(course => course.Family is "artery" or "vein" or "nerve").OrderByDescending(course => course.Girth))
        {
            if (reached.Contains(course) && course.Hosts.Any(hosts => hosts.Count > 0))
                continue;
            Spread(course);
            yield return $"{course.Part.Label}: tube {course.Index + 1}, from {course.End(0).Place.Text()} to {course.End(1).Place.Text()}, hangs on nothing";
        }
    }

    private static bool IsRoot(Obstacle obstacle) => obstacle is Course course
        ? course.Part.PlainLabel.StartsWith("Hepatic portal vein", StringComparison.Ordinal) || course.Hosts.Any(hosts => hosts.Exists(host => host.IsSourceOf(course)))
        : obstacle.Family is "artery" or "vein" || obstacle.Part.PlainLabel is "Spinal cord" or "Conus medullaris";

    private static IEnumerable<(Obstacle From, Obstacle To)> Joints(Anatomy body) =>
        from course in body.Courses
        from host in course.Hosts.SelectMany(hosts => hosts)
        where host.Family == course.Family
        from joint in new (Obstacle, Obstacle)[] { (course, host), (host, course) }
        select joint;
}
