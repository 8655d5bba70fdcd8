/*
 * Gives CopyStep the names "icons" and "universal_assets"; the behaviour is inherited.
 */
namespace Authoring;

public sealed class IconsStep() : CopyStep("icons", "universal_assets");
