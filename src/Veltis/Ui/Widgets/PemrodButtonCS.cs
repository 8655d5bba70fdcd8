/*
 * Passes each state change of the button on to the graphics listed in images and texts, as one
 * shared tint.
 */
namespace Veltis.Ui;

/// <summary>A button whose images and labels all take the tint of its state.</summary>
public class PemrodButtonCS : Button
{
    public readonly List<Image> images = [];
    public readonly List<UITextCS> texts = [];

    public UITextCS? uiText => texts.FirstOrDefault();

    public void ChangeThumbColor(int index, Color color) => images[index].Color = color;

    /// <summary>
    /// Does nothing when no image's object has that name, or when the first that has it holds no
    /// palette id.
    /// </summary>
    public void ChangeThumbColorID(string colorID) =>
        (images.Find(image => image.Object.Name == "Thumbnail") as PemrodImageCS)?.colorID = colorID;

    protected override void OnStateChanged(ControlState state)
    {
        base.OnStateChanged(state);
        // States other than pressed and disabled share the normal tint.
        var tint = Tints.For(state is ControlState.Pressed or ControlState.Disabled ? state : ControlState.Normal);
        foreach (var image in images) image.Tint = tint;
        foreach (var text in texts) text.UpdateTextColor(tint);
    }
}
