/*
 * Names the Timeline section, which TimelineControl fills, and adds nothing else.
 */
namespace Veltis.Media;

public sealed class InfoBoxAnimatedSceneState() : InfoBoxState(ModeSections.Timeline);
