namespace Authoring;

public sealed class PaletteStep() : CopyStep("ui/palette.tsv", "universal_assets/palette.tsv");
