namespace Veltis.Ui;

/// <summary>The program's drawings; they are white, so that any colour can tint them.</summary>
public static class Icons
{
    /// <summary>A bare name ("undo") is one of content/icons/ui; anything with a slash is a resource path.</summary>
    public static Sprite? Get(string nameOrPath) =>
        Sprite.Load(nameOrPath.Contains('/') ? nameOrPath : "universal_assets/ui/" + nameOrPath);
}
