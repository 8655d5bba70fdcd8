using System.IO.Enumeration;

namespace Authoring.Landmarks;

/// <summary>Tells which landmark a place on one leaf belongs to.</summary>
public sealed class Territory
{
    /// <summary>In millimetres: "nearest" regions reach no farther than this.</summary>
    private const float Horizon = 500;

    private readonly SculptTable works;
    private readonly bool isMirrored;
    private readonly List<Claim> claims = [];

    /// <param name="isMirrored">The regions are those of the left side, and serve the right one too.</param>
    public Territory(IEnumerable<Region> regions, BodyPart leaf, SculptTable works, bool isMirrored)
    {
        (this.works, this.isMirrored) = (works, isMirrored);
        foreach (Region region in regions.Where(region => region.Conditions.All(condition => Admits(condition, leaf) ?? true)))
        {
            var claim = new Claim(region.Landmark.Parcel);
            Text += $"\n{claim.Parcel}";
            try
            {
                foreach (string condition in region.Conditions.Where(condition => Admits(condition, leaf) is null))
                    Read(condition, claim);
            }
            catch (FormatException fault)
            {
                throw region.Line.Fault($"cannot be read: {fault.Message.TrimEnd('.')}");
            }
            claims.Add(claim);
        }
    }

    /// <summary>All that decides the answers; empty for a leaf that no landmark can lie on.</summary>
    public string Text { get; private set; } = "";

    /// <summary>The first region that holds the place, else the nearest of those that share what is left; 0 for none.</summary>
    public int ParcelAt(Vector3 place, Vector3 normal)
    {
        if (isMirrored && place.X < 0)
            (place, normal) = (place.Mirrored(), normal.Mirrored());
        (int nearest, float least) = (0, Horizon);
        foreach (Claim claim in claims)
        {
            if (claim.Seed?.Clearance(place) >= least || !claim.Holds(place, normal))
                continue;
            if (claim.Seed is null)
                return claim.Parcel;
            if (claim.Seed.Distance(place) is var distance && distance < least)
                (nearest, least) = (claim.Parcel, distance);
        }
        return nearest;
    }

    /// <summary>Null for a condition that is about places, not leaves.</summary>
    private static bool? Admits(string condition, BodyPart leaf) => condition.Split(' ', 2) switch
    {
        ["male" or "female"] => leaf.Sex == condition || leaf.Sex == BodyPart.BothSexes,
        ["left"] => leaf.Side != "R",
        ["right"] => leaf.Side != "L",
        ["on", string labels] => Numbers.Parts(labels, ';').Any(label => FileSystemName.MatchesSimpleExpression(label, leaf.PlainLabel)),
        _ => null,
    };

    private void Read(string condition, Claim claim)
    {
        Text += "&" + condition;
        if (condition.Split(' ', 2) is ["nearest", string seed])
            claim.Seed = FormOf(seed);
        else
            claim.Tests.Add(TestOf(condition));
    }

    private Func<Vector3, Vector3, bool> TestOf(string condition)
    {
        switch (condition.Split(' ', 2))
        {
            case ["not", string other]:
                var test = TestOf(other);
                return (place, normal) => !test(place, normal);
            case ["facing", string way] when way.Split(' ') is [string direction, string degrees]:
                (Vector3 toward, float cosine) = (Numbers.Triple(direction).Unit(), float.CosPi(Numbers.Single(degrees) / 180));
                return (_, normal) => Vector3.Dot(normal, toward) >= cosine;
            case ["toward", string aim] when aim.Split(' ') is [string point, string degrees]:
                (Vector3 target, float least) = (Numbers.Triple(point), float.CosPi(Numbers.Single(degrees) / 180));
                return (place, normal) => Vector3.Dot(normal, (target - place).Unit()) >= least;
            case ["within", string rest] when rest.Split(' ', 2) is [string millimetres, string form]:
                return Within(Numbers.Single(millimetres), FormOf(form));
            default:
                return Within(0, FormOf(condition));
        }
    }

    private static Func<Vector3, Vector3, bool> Within(float reach, Form form) =>
        (place, _) => form.Clearance(place) <= MathF.Max(reach, 0) && form.Distance(place) <= reach;

    /// <summary>A form is read as a work of one stroke, so that it can be all that the body's tables know.</summary>
    private Form FormOf(string text)
    {
        var strokes = new Table($"work\ttool\tsoft\tamount\tform\twithin\tfade\n.\tunmirror\t\t\t\t\t\n.\tadd\t\t\t{text}\t\t", "form");
        var table = new SculptTable(strokes.Rows, works);
        Text += table.BorrowedText;
        return table["."];
    }

    private sealed record Claim(int Parcel)
    {
        public List<Func<Vector3, Vector3, bool>> Tests { get; } = [];

        public Form? Seed { get; set; }

        public bool Holds(Vector3 place, Vector3 normal)
        {
            foreach (var test in Tests)
                if (!test(place, normal))
                    return false;
            return true;
        }
    }
}
