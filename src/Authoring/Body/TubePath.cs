namespace Authoring.Body;

/// <summary>One tube as the tables write it: what it runs through, and the borders at which others go on from it.</summary>
public readonly record struct TubePath(Knot[] Knots, Seam[] Seams)
{
    /// <summary>Those of a leaf, where it lies.</summary>
    public static IEnumerable<TubePath> Of(BodyTables tables, BodyPart part) =>
        Of(tables.PathsOf(part.OriginalId), part);

    public static IEnumerable<TubePath> Of(string paths, BodyPart part) =>
        Numbers.Parts(paths, ';').Select(Parse).OfType<TubePath>().Select(path => path.For(part));

    /// <summary>Null for a band, web or sheet, and for what has a wall.</summary>
    public static TubePath? Parse(string path)
    {
        string[] words = Numbers.Parts(path, ' ');
        List<Seam> seams = [];
        for (; words is ["until", string seam, .. string[] rest]; words = rest)
            seams.Add(Seam.Parse(seam));
        return words is ["tube" or "fine", .. string[] points] ? new(Paths.KnotsOf(points), [.. seams]) : null;
    }

    /// <summary>The same for a structure that may be the mirror image of the one that the tables describe.</summary>
    public TubePath For(BodyPart part)
    {
        if (part.MirrorOf == "")
            return this;
        Vector3 Image(Vector3 place) => place with { X = part.MirrorSum - place.X };
        return new(
            Array.ConvertAll(Knots, knot => knot with { Place = Image(knot.Place) }),
            Array.ConvertAll(Seams, seam => seam with { Place = Image(seam.Place), Way = seam.Way.Mirrored(), Heading = seam.Heading.Mirrored() }));
    }
}
