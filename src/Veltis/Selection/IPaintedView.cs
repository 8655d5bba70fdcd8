namespace Veltis.Selection;

/// <summary>
/// A view whose targets are regions painted on a surface, such as the landmarks of a bone. While it is open it gets the taps.
/// </summary>
public interface IPaintedView
{
    /// <summary>The colour of the surface's map under the tap; black beside it.</summary>
    void SaveSelectionColor(Rgb pixel);

    /// <summary>Acts on the colour saved last.</summary>
    void PerformSelect(bool fromLandmarkInSearch);
}
