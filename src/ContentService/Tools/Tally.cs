namespace ContentService.Tools;

/// <summary>What a run has done to entries or files.</summary>
public sealed class Tally
{
    public int Made { get; set; }
    public int Changed { get; set; }
    public int Skipped { get; set; }
    public int Failed { get; set; }

    public override string ToString() => $"{Made} made, {Changed} changed, {Skipped} skipped, {Failed} failed";
}
