namespace Courses;

/// <summary>The body as its vessels, nerves and ducts meet it: they themselves by their axes, all else by its surface.</summary>
public sealed class Anatomy
{
    /// <summary>In millimetres: an end that comes this near to a tube of its family, or to the heart or brain, is joined to it.</summary>
    private const float JointGap = 0.3f, SourceGap = 1.5f;

    private readonly BuildCache cache;

    /// <summary>The table that the courses are written in.</summary>
    private readonly string table;

    /// <param name="isFromNear">As near.tsv draws vessels and nerves for a look from near, among the same neighbours.</param>
    public Anatomy(string root, bool isFromNear = false)
    {
        Folder = Path.Combine(root, "content/body");
        Tables = new BodyTables(Folder);
        Passages = new Passages(Tables, "passages", "lies_in");
        Covers = new Passages(Tables, "covers", "lies_under");
        Examined = Relations.PlacesByLeaf(Tables);
        var build = new BuildContext(Path.Combine(root, "content"), Path.Combine(root, "build/resources"), Path.Combine(root, "build/cache"));
        cache = build.Cache("shapes", Shaper.Makers);
        Shapes = new Shaper(Tables, cache).ShapeAll(build);
        table = isFromNear ? "near" : "tubes";
        Movable = [.. Tables.Rows(table).Select(row => row["id"])];
        Leeway = isFromNear ? 2.5f : float.PositiveInfinity;
        if (isFromNear)
            foreach (TableRow row in Tables.Rows(table))
                Tables.Redraw(row["id"], row["paths"]);
        Mirrored = [.. Tables.Parts.Select(part => part.MirrorOf)];
        Courses = [.. ReadCourses()];
        Beads = isFromNear ? [] : [.. Tables.Parts.Where(part => Bead.AreIn(part, Tables)).SelectMany(part => Bead.Parse(part, Tables.LumpsOf(part.Id)))];
        HashSet<BodyPart> tubular = [.. Courses.Select(course => course.Part)];
        Obstacles =
        [
            .. Courses,
            .. Shapes.Where(shape => !shape.IsOpen && shape.Part.Tissue is not ("skin" or "hair" or "nail" or "sulcus")).AsParallel().AsOrdered()
                .SelectMany(shape => Solid.Of(shape.Part, tubular.Contains(shape.Part) ? WithoutTubes(shape.Part) : shape.Surface)),
            .. SkinRecipe.All(Tables).Select(skin => new Outside(Tables.ById[skin.LeafIds.First()], skin.Work)),
        ];
        Parallel.ForEach(Courses, FindHosts);
        foreach (IGrouping<BodyPart, Course> pieces in Courses.Where(course => course.IsInTree).GroupBy(course => course.Part))
            foreach (Course piece in pieces)
                ForgetPassersBy(piece, pieces);
    }

    public string Folder { get; }
    public BodyTables Tables { get; }
    public Passages Passages { get; }

    /// <summary>Of what runs in the fat under the skin: what lies over it nevertheless.</summary>
    public Passages Covers { get; }

    /// <summary>Where relations.tsv tells the place of a leaf among its neighbours.</summary>
    public ILookup<BodyPart, Bounds> Examined { get; }

    public IReadOnlyList<Shape> Shapes { get; }
    public IReadOnlyList<Course> Courses { get; }

    /// <summary>The ids of the leaves whose courses may be laid anew.</summary>
    public HashSet<string> Movable { get; }

    /// <summary>In millimetres: how far. The fine twigs that are drawn for a look from near would get hooks.</summary>
    public float Leeway { get; }

    /// <summary>The ids of the leaves that have a mirror image.</summary>
    public HashSet<string> Mirrored { get; }

    public IReadOnlyList<Bead> Beads { get; }
    public IReadOnlyList<Obstacle> Obstacles { get; }

    /// <summary>All that may come within reach of a course, in a body that has both.</summary>
    public IEnumerable<Obstacle> Around(Course course, float reach)
    {
        Bounds near = course.Extent.Grown(reach);
        return Obstacles.Where(other => other.Extent.Overlaps(near) && other != course && other.SharesABodyWith(course));
    }

    /// <summary>Whether it goes where its tube goes, and so cannot hold that tube.</summary>
    public bool IsBead(Obstacle obstacle) => obstacle is Solid && Bead.AreIn(Tables.ById.GetValueOrDefault(obstacle.Part.MirrorOf) ?? obstacle.Part, Tables);

    /// <summary>Writes what has moved back into its table.</summary>
    public void Save()
    {
        Rewrite($"{table}.tsv", Courses.Where(course => course.HasMoved).ToLookup(course => course.Part.Id, course => (course.Index, course.ToString())));
        Rewrite("figures.tsv", Beads.Where(bead => bead.HasMoved).ToLookup(bead => bead.Part.Id, bead => (bead.Index, bead.ToString())));
    }

    private void Rewrite(string table, ILookup<string, (int Index, string Text)> changes)
    {
        string path = Path.Combine(Folder, table);
        SafeFile.Write(path, string.Concat(File.ReadAllLines(path).Select(line =>
        {
            string[] cells = line.Split('\t');
            if (!changes.Contains(cells[0]))
                return line + "\n";
            string[] parts = Numbers.Parts(cells[1], ';');
            foreach ((int index, string text) in changes[cells[0]])
                parts[index] = text;
            return $"{cells[0]}\t{string.Join("; ", parts)}\n";
        })));
    }

    private IEnumerable<Course> ReadCourses()
    {
        ILookup<string, BodyPart> images = Tables.Parts.ToLookup(part => part.MirrorOf);
        foreach (BodyPart part in Tables.Parts.Where(part => Obstacle.FamilyOf(part) is not null && part.PlainLabel is not ("Spinal cord" or "Conus medullaris")))
            foreach ((int index, string text) in Numbers.Parts(Tables.PathsOf(part.Id), ';').Index())
            {
                if (Course.Parse(part, index, text) is not { } course)
                    continue;
                yield return course;
                if (images[part.Id].FirstOrDefault() is { } image)
                    yield return course.MirrorAs(image);
            }
    }

    /// <summary>The nodes or ganglia of a leaf that also has tubes.</summary>
    private Surface WithoutTubes(BodyPart part)
    {
        if (part.MirrorOf != "")
            return WithoutTubes(Tables.ById[part.MirrorOf]).Mirror(part.MirrorSum);
        ShapeRecipe recipe = ShapeRecipe.Of(part, Tables, cache) with { PathText = "" };
        return recipe.Lumps == "" && recipe.Work is null ? new Surface() : recipe.Build();
    }

    private void FindHosts(Course course)
    {
        foreach (Obstacle other in Around(course, SourceGap).Where(other => course.IsKinOf(other) || other.IsSourceOf(course)))
            for (int end = 0; end < 2; end++)
            {
                (Vector3 place, float radius, _) = course.End(end);
                float reach = radius + (other.Family is null ? SourceGap : JointGap);
                if (other.Extent.Grown(reach).Contains(place) && other.At(place, reach + 1).Height < reach)
                    course.Hosts[end].Add(other);
            }
    }

    /// <summary>An end springs from no vessel that is much thinner, and from no other at all where it goes on as the next piece of its own.</summary>
    private static void ForgetPassersBy(Course course, IEnumerable<Course> pieces)
    {
        for (int end = 0; end < 2; end++)
        {
            (Vector3 place, float radius, _) = course.End(end);
            bool goesOn = pieces.Any(piece => piece != course && Vector3.Distance(piece.End(1 - end).Place, place) < JointGap);
            course.Hosts[end].RemoveAll(host => (goesOn && host.Part != course.Part) || host is Course { Girth: var girth } && girth < radius / 2);
        }
    }
}
