namespace Veltis.Ui;

/// <summary>Labels a letter of an index with the name of its parent, once.</summary>
public sealed class AlphabetButton : UiComponent
{
    protected override void Wake()
    {
        Get<Label>()!.Text = Object.Parent!.Name;
        Remove();
    }
}
