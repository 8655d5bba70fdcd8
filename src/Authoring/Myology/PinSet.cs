namespace Authoring.Myology;

/// <summary>The table of one muscle's pins and painted dabs as it ships, in the world's frame.</summary>
internal sealed class PinSet(Specimen body, Muscle muscle, string side, Vector3 towardViewer)
{
    public const string Path = "muscle_features/pin_prefabs/PinsFor_";

    /// <summary>The radius of a pin's head in millimetres, and as a share of the muscle's size.</summary>
    private const float SmallestHead = 2.4f, LargestHead = 5, HeadBySize = 1 / 62f;

    /// <summary>In heads, and in millimetres.</summary>
    private const float ShortestPin = 5, LongestPin = 60;

    /// <summary>In millimetres: from this far the camera looks down a pin.</summary>
    private const float ViewingDistance = 380;

    /// <summary>Evenly spread, on a Fibonacci spiral.</summary>
    private static readonly Vector3[] Directions = [.. Enumerable.Range(0, 200).Select(i =>
    {
        float height = 1 - (i + 0.5f) / 100, ring = MathF.Sqrt(1 - height * height);
        return new Vector3(ring * MathF.Cos(i * 2.39996f), ring * MathF.Sin(i * 2.39996f), height);
    })];

    private readonly string[] flesh = muscle.Flesh(body, side);

    private float Head => Math.Clamp(
        flesh.Aggregate(Bounds.Empty, (box, leaf) => box.Including(body.MeshOf(leaf).Bounds)).Size.Length()
        / WorldFrame.UnitsPerMillimetre * HeadBySize, SmallestHead, LargestHead);

    /// <param name="bonesOf">What is shown with the muscle in a sex; the pins keep clear of it.</param>
    public string Shipped(Func<string, string[]> bonesOf)
    {
        string[] male = [.. Rows("male", bonesOf("male"))], female = [.. Rows("female", bonesOf("female"))];
        return string.Join('\n', [
            "sex\twhat\tkind\tid\tplace\tdirection\tradius\tlength",
            .. male.Select(row => (female.Contains(row) ? "\t" : "male\t") + row),
            .. female.Except(male).Select(row => "female\t" + row),
        ]);
    }

    private static string Text(Vector3 vector) => $"{vector.X:0.####},{vector.Y:0.####},{vector.Z:0.####}";

    private static string Row(string what, Attachment attachment, Dab dab, float length) => string.Join('\t',
        what, attachment.IsInsertion ? Muscle.Insertion : Muscle.Origin, dab.Leaf, Text(WorldFrame.ToWorld(dab.Place)),
        Text(WorldFrame.Turn(dab.Normal)), $"{dab.Radius * WorldFrame.UnitsPerMillimetre:0.####}",
        $"{length * WorldFrame.UnitsPerMillimetre:0.####}");

    private IEnumerable<string> Rows(string sex, string[] bones)
    {
        foreach (Attachment attachment in muscle.Attachments(body, side, sex))
        {
            Vector3 way = WayOut(attachment.Pin, bones);
            yield return Row("pin", attachment, attachment.Pin with { Normal = way, Radius = Head }, Length(attachment.Pin.Place, way));

            // A dab runs over a suture onto the next of its bones.
            foreach (Dab dab in attachment.Dabs)
                foreach (string leaf in attachment.Leaves.Where(leaf => body.TreeOf(leaf).Nearest(dab.Place, dab.Radius) != null))
                    yield return Row("dab", attachment, dab with { Leaf = leaf }, 0);
        }
    }

    /// <summary>As upright on the bone as it can be without running into another, and leaning toward the viewer.</summary>
    private Vector3 WayOut(Dab foot, string[] bones)
    {
        RayTree[] trees = Array.ConvertAll(bones, body.TreeOf);
        Vector3 start = foot.Place + foot.Normal * 1.5f, best = foot.Normal;
        float Wish(Vector3 way) => Vector3.Dot(way, foot.Normal) + 0.7f * Vector3.Dot(way, towardViewer);
        float bestScore = float.NegativeInfinity;
        foreach (Vector3 way in Directions.Where(way => Vector3.Dot(way, foot.Normal) > 0.2f).OrderByDescending(Wish))
        {
            if (Wish(way) < bestScore)
                break;
            float free = trees.Aggregate(ViewingDistance, (limit, tree) => tree.Cast(start, way, limit));
            float score = Wish(way) - (free < ViewingDistance ? 3 - MathF.Min(free / LongestPin, 1) : 0);
            if (score > bestScore)
                (best, bestScore) = (way, score);
        }
        return best;
    }

    /// <summary>The head stands clear of the muscle, where it can be tapped.</summary>
    private float Length(Vector3 foot, Vector3 way)
    {
        Vector3 far = foot + way * LongestPin;
        float cover = LongestPin - flesh.Aggregate(LongestPin, (limit, leaf) => body.TreeOf(leaf).Cast(far, -way, limit));
        return MathF.Max(cover + 2.5f * Head, ShortestPin * Head);
    }
}
