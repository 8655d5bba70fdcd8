namespace Veltis.Library;

/// <summary>A tile that begins a tour, for a page that has no button for that.</summary>
public sealed class CreateTourContent : AssetContainerContent
{
    private readonly CreateTourLibraryEntry entry = new();

    public override string Title => LocalizationManager.Text(CreateTourLibraryEntry.NameID);

    public override void OnClick() => entry.Open();

    public override void UpdateDisplay(SceneObject tileObject)
    {
        base.UpdateDisplay(tileObject);
        myElement!.ShowPicture(entry.LoadThumbTex);
    }
}

/// <summary>Its picture is a white drawing, which takes the colour of a button.</summary>
public sealed class CreateTourContentElement : AssetContainerContentElement
{
    protected override void Build()
    {
        base.Build();
        (((PemrodImageCS)image).colorID, image.Fit) = ("accent", ImageFit.Contain);
    }
}

/// <summary>Stands behind that tile, and like a sample has no file.</summary>
public sealed class CreateTourLibraryEntry : LibraryEntry
{
    internal const string NameID = "createtour";

    public CreateTourLibraryEntry() : base(LocalizationManager.Text(NameID)) => sample = true;

    public override LibraryShelf Shelf => LibraryShelf.Tours;

    public override string GetPath() => "NO. DON'T USE ME FOR THIS...you're not my type.";

    public override Picture? LoadThumbTex() => thumb ?? (thumb = Icons.Get("menu_tour")?.ToPicture(256, 256));

    public override bool Open(Action? report = null)
    {
        MainMenuScreen.BeginTour(() => PopupManager.Required.OpenCreateTourPopupWindow(MainMenuScreen.Required.SetNewTourName));
        return true;
    }
}
