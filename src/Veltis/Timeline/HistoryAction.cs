using AlphaState = Veltis.Selection.BodyAppearanceAlphaState;

namespace Veltis.Timeline;

/// <summary>One recorded change of a structure or a group. Null leaves that side of it as it was.</summary>
public sealed record HistoryAction(string actionID, AlphaState? Alpha = null, bool? selected = null)
{
    public bool? visible => Alpha is null ? null : Alpha != AlphaState.Hidden;

    public bool? faded => Alpha is null ? null : Alpha == AlphaState.Faded;
}
