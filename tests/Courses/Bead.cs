using System.Globalization;

namespace Courses;

/// <summary>A lymph node or ganglion of figures.tsv that is threaded on a tube, or the dent of its <paramref name="node"/>.</summary>
public sealed class Bead(BodyPart part, int index, Vector3 place, string form, Bead? node)
{
    /// <summary>In millimetres from its centre.</summary>
    private const float Reach = 3;

    public BodyPart Part { get; } = part;
    public int Index { get; } = index;
    public Vector3 Place { get; private set; } = place;
    public bool HasMoved { get; private set; }

    /// <summary>Where it hangs on its tube: a dent goes where its node goes.</summary>
    public Vector3 Hold => node?.Place ?? Place;

    /// <summary>Lumps that are bound to a box stay where they are.</summary>
    public static bool AreIn(BodyPart part, BodyTables tables) => part.Tissue is "lymph" or "nerve" && part.Limits is null && tables.LumpsOf(part.Id) != "";

    public static IEnumerable<Bead> Parse(BodyPart part, string lumps)
    {
        Bead? node = null;
        foreach ((int index, string lump) in Numbers.Parts(lumps, ';').Index())
        {
            string[] words = lump.Split(' ', 2);
            bool isDent = words[1][(words[1].LastIndexOf(' ') + 1)..].StartsWith('-');
            var bead = new Bead(part, index, Numbers.Triple(words[0]), words[1], isDent ? node : null);
            if (!isDent)
                node = bead;
            yield return bead;
        }
    }

    public Course? StringAmong(IEnumerable<Course> courses) => courses
        .Where(course => course.Original is null && course.Family == Part.Tissue && course.Extent.Grown(Reach).Contains(Hold) && course.At(Hold, Reach).Height < Reach)
        .MinBy(course => course.At(Hold, Reach).Height + (course.Part == Part ? 0 : Reach));

    public void Move(Vector3 offset)
    {
        Place += offset;
        HasMoved |= offset != default;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Place.X:0.#},{Place.Y:0.#},{Place.Z:0.#} {form}");
}
