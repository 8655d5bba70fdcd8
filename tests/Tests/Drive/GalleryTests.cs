using Gallery;

namespace Tests.Drive;

public class GalleryTests
{
    // One process photographs them all: starting one for each would take most of the time.
    private static readonly Lazy<string> Report = new(() => Driver.Run(["--gallery"]).Output);

    public static TheoryData<string> Examples => [.. Example.All.Select(example => example.Name)];

    [Theory]
    [MemberData(nameof(Examples))]
    public void TheExampleLooksLikeItsPicture(string example)
    {
        string? verdict = Array.Find(Report.Value.Split('\n', StringSplitOptions.TrimEntries), line => line.StartsWith(example + ": "));
        Assert.True(
            verdict == $"{example}: ok",
            $"{verdict ?? Report.Value}\nLook at it in {Driver.ShotsFolder}; if it is right: ./drive --gallery {example} --accept");
    }
}
