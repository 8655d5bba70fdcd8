namespace Veltis.Toolbar;

/// <summary>A button with the icon of a body system. The tile behind the icon is lit while the system is on.</summary>
public abstract class SystemTile(string system) : StateMachine, IThemed
{
    public string offColorID = "systems_tab_up", onColorID = "filter_icon_on";

    public string system { get; } = system;
    public Image mainImage { get; protected init; } = null!;
    public Box overlayImage { get; protected init; } = null!;
    public Clip animation => field ??= new(this);
    public Button button => field ??= Object.GetOrAdd<Button>();

    /// <summary>A press that began here goes on, perhaps beside the button.</summary>
    protected bool fingerDown { get; set; }

    /// <summary>The icon shows the organs of the sex on screen.</summary>
    protected virtual bool FollowsSex => false;

    public void ApplyTheme() => CurrentState?.ForceEnter();

    public abstract void ButtonPressed();

    public virtual void UpdateState(string gender) => mainImage.Sprite = Sprite.Load(SystemIcons.ForSystem(system, gender));

    protected abstract SystemTileState FirstState();

    protected override void Wake()
    {
        (button.Tints, button.Target) = (StateTints.None, overlayImage);
        button.Clicked.Add(ButtonPressed);
        ForceState(FirstState());
        UpdateState(GenderController.Required.getGender());
        if (FollowsSex) GenderController.Required.genderChangeEvent.Add(this, UpdateState);
    }
}

/// <summary>A look of a <see cref="SystemTile"/>.</summary>
public abstract class SystemTileState(SystemTile tile, bool takesClicks) : State
{
    /// <summary>How strongly a tile shows that is off, or on.</summary>
    protected const float Faint = 0.25f, Strong = 0.625f;

    protected const float PressedScale = 0.8f;

    private const float Seconds = 0.25f;

    public override void BeginEnter()
    {
        base.BeginEnter();
        var clip = Prepare();
        foreach (var (graphic, color, scale) in Targets())
        {
            clip.Add(graphic.Color, color, Seconds, value => graphic.Color = value);
            clip.Add(graphic.Rect.LocalScale, new Vector2(scale), Seconds, value => graphic.Rect.LocalScale = value);
        }
        clip.Play(FinishEnter);
    }

    public override void ForceEnter()
    {
        Prepare();
        foreach (var (graphic, color, scale) in Targets()) (graphic.Color, graphic.Rect.LocalScale) = (color, new(scale));
        FinishEnter();
    }

    /// <summary>What the parts of the button come to look like.</summary>
    protected abstract (Graphic Graphic, Color Color, float Scale)[] Targets();

    protected Color Ink(bool isLit) => ColorManager.GetColor(isLit ? tile.onColorID : tile.offColorID);

    /// <summary>Only their colours tell the icons of arteries and veins apart.</summary>
    protected Color IconColor(bool isLit) => SystemIcons.HasOwnColors(tile.system) ? Color.White : Ink(isLit);

    protected static Color Ground(bool isLit, float strength) =>
        ColorManager.GetColor(isLit ? "filter_tile_on" : "filter_tile").WithAlpha(strength);

    private Clip Prepare()
    {
        tile.button.Interactable = takesClicks;
        return tile.animation.Clear();
    }
}
