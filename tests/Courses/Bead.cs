using System.Globalization;

namespace Courses;

/// <summary>A lymph node or ganglion of figures.tsv that is threaded on a tube.</summary>
public sealed class Bead(BodyPart part, int index, Vector3 place, string form)
{
    /// <summary>In millimetres from its centre.</summary>
    private const float Reach = 3;

    public BodyPart Part { get; } = part;
    public int Index { get; } = index;
    public Vector3 Place { get; private set; } = place;
    public bool HasMoved { get; private set; }

    /// <summary>Lumps that are bound to a box stay where they are.</summary>
    public static bool AreIn(BodyPart part, BodyTables tables) => part.Tissue is "lymph" or "nerve" && part.Limits is null && tables.LumpsOf(part.Id) != "";

    public static IEnumerable<Bead> Parse(BodyPart part, string lumps) =>
        Numbers.Parts(lumps, ';').Select(lump => lump.Split(' ', 2)).Select((words, index) => new Bead(part, index, Numbers.Triple(words[0]), words[1]));

    public Course? StringAmong(IEnumerable<Course> courses) => courses
        .Where(course => course.Original is null && course.Family == Part.Tissue && course.Extent.Grown(Reach).Contains(Place) && course.At(Place, Reach).Height < Reach)
        .MinBy(course => course.At(Place, Reach).Height + (course.Part == Part ? 0 : Reach));

    public void Move(Vector3 offset)
    {
        Place += offset;
        HasMoved |= offset != default;
    }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{Place.X:0.#},{Place.Y:0.#},{Place.Z:0.#} {form}");
}
