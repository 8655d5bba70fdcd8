namespace Veltis.Toolbar;

/// <summary>The plain kind of bar button: it knows an up and a down colour, and a press shows the one that it is not in.</summary>
public sealed class BottomBarButton : AnimatedButton
{
    public BottomBarButton(string bgUpID, string bgDownID, string contentUpID, string contentDownID)
    {
        (animationSpeed, sizeChangeAnimationSpeed) = (0.4f, 0.2f);
        Styled(new(new(bgUpID, bgDownID, bgDownID, bgUpID), new(contentUpID, contentDownID, contentDownID, contentUpID)));
    }

    /// <summary>A push button that shows an icon.</summary>
    public static BottomBarButton AddTo(UiComponent parent, string name, string icon)
    {
        var ground = parent.AddChild<Image>(name).Rounded(Metrics.Radius);
        var look = ground.Object.Add(new BottomBarButton("clear", "accent_soft", "ink", "accent") { usesDownState = false });
        (look.background, look.button.Tints, look.button.Target) = (ground, StateTints.None, ground);
        look.Showing(look.AddIcon(icon, null), null);
        return look;
    }
}
