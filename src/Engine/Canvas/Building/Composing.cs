namespace Engine.Canvas;

/// <summary>
/// The words that make UI objects and dress them. The <c>Add…</c> words return the new child, all others what they were given:
/// <code>
/// var card = parent.AddBox("Card", white).At(Align.TopRight, -24, -24).Wide(600).Rounded(16).Column(12, 24).FitHeight();
/// card.AddImage("Icon", sprite).Sized(48).OnClick(Close);
/// </code>
/// </summary>
public static class Composing
{
    /// <summary>A new empty rectangle, 100 units square in the middle of its parent.</summary>
    public static UiRect AddChild(this UiComponent parent, string name) => new SceneObject(name, parent.Object).Add<UiRect>();

    /// <summary>A new child that carries a component.</summary>
    public static T AddChild<T>(this UiComponent parent, string name) where T : Component, new() => parent.AddChild(name).Object.Add<T>();

    /// <summary>The rectangle of any object, such as the root of a template; one is added when there is none.</summary>
    public static UiRect AsUi(this SceneObject owner) => owner.GetOrAdd<UiRect>();

    public static Box AddBox(this UiComponent parent, string name, Color color) => parent.AddChild<Box>(name).Colored(color);

    public static Image AddImage(this UiComponent parent, string name, Sprite? sprite = null) =>
        parent.AddChild<Image>(name).Set(image => (image.Sprite, image.FillsWhenEmpty) = (sprite, false));

    /// <summary>Empty room in a row or column that pushes its neighbours apart.</summary>
    public static UiRect AddSpacer(this UiComponent parent)
    {
        var spacer = parent.AddChild("Spacer");
        return parent.Object.Get<LinearGroup>() is { Vertical: true } ? spacer.GrowTall() : spacer.GrowWide();
    }

    /// <summary>A masked scroll view whose <see cref="ScrollView.Content"/> is a column (or row) as long as its children.</summary>
    public static ScrollView AddScrollView(
        this UiComponent parent, string name, bool horizontal = false, float spacing = 0, Edges padding = default)
    {
        var view = parent.AddChild<ScrollView>(name).Blocking().Masked();
        (view.Horizontal, view.Vertical) = (horizontal, !horizontal);
        view.Content = horizontal
            ? view.AddChild("Content").Dock(Align.Left, 0).Row(spacing, padding).FitWidth()
            : view.AddChild("Content").Dock(Align.Top, 0).Column(spacing, padding).FitHeight();
        return view;
    }

    /// <summary>Sets anything for which there is no word.</summary>
    public static T Set<T>(this T ui, Action<T> change) where T : Component
    {
        change(ui);
        return ui;
    }

    /// <summary>Sets up another component of the same object, which is added when it is missing.</summary>
    public static T With<T, TOther>(this T ui, Action<TOther> change) where T : UiComponent where TOther : Component, new()
    {
        change(ui.Object.GetOrAdd<TOther>());
        return ui;
    }

    public static T Colored<T>(this T graphic, Color color) where T : Graphic => graphic.Set(it => it.Color = color);

    public static T Rounded<T>(this T box, Corners radius) where T : Box => box.Set(it => it.Radius = radius);

    public static T Bordered<T>(this T box, Color color, float width = 2) where T : Box =>
        box.Set(it => (it.BorderColor, it.BorderWidth) = (color, width));

    public static T Shadowed<T>(this T box, Color color, float blur, float drop = 0) where T : Box =>
        box.Set(it => it.Shadow = new(color, blur, drop));

    /// <summary>Cuts the children off at the edge, with the corners of the box on the same object.</summary>
    public static T Masked<T>(this T ui) where T : UiComponent =>
        ui.With((Mask mask) => mask.Radius = ui.Object.Get<Box>()?.Radius ?? default);

    public static T Faded<T>(this T ui, float alpha) where T : UiComponent => ui.With((FadeGroup group) => group.Alpha = alpha);

    public static T InLayer<T>(this T ui, int order) where T : UiComponent => ui.With((DrawLayer layer) => layer.Order = order);

    /// <summary>Lets the pointer through.</summary>
    public static T Passive<T>(this T graphic) where T : Graphic => graphic.Set(it => it.BlocksPointer = false);

    /// <summary>Stops the pointer on the whole rectangle, with an invisible box if nothing is drawn there.</summary>
    public static T Blocking<T>(this T ui) where T : UiComponent
    {
        (ui.Object.Get<Graphic>() ?? ui.Object.Add<Box>().Colored(default)).BlocksPointer = true;
        return ui;
    }

    public static T Hidden<T>(this T ui) where T : UiComponent => ui.Set(it => it.Object.SetActive(false));

    /// <summary>Makes the object a button, if it is none yet, and listens to it.</summary>
    public static T OnClick<T>(this T ui, Action action) where T : UiComponent => ui.Blocking().With((Button button) =>
    {
        button.Target ??= ui.Object.Get<Graphic>();
        button.Clicked.Add(action);
    });
}
