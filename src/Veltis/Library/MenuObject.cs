namespace Veltis.Library;

/// <summary>Something that a menu lists by name and picture.</summary>
public class MenuObjectBase
{
    public string name = "";

    public virtual string thumbStr => "";

    public virtual Picture? LoadThumbTex() => Sprite.Find(thumbStr)?.Picture;

    public Sprite? LoadThumbSprite() => LoadThumbTex() is { } picture ? Sprite.From(picture) : null;
}

public class MenuObject : MenuObjectBase
{
    /// <summary>The list that it stands in, and its place there. Library entries have neither, but their files hold the place.</summary>
    public string? category;
    public int index;

    public virtual bool DoesGenderMatter() => false;
}
