namespace Veltis.Infobox;

/// <summary>A section that has its desired height or none, and starts closed. The definitions area makes room for it.</summary>
public abstract class FoldingSection<T> : InfoBoxSection<T> where T : FoldingSection<T>
{
    private const float Seconds = 0.3f;

    public bool IsOn() => Data.TargetHeight > 0;

    public override float GetDesiredHeight() => Data.TargetHeight;

    /// <param name="force">Without animation.</param>
    public void Open(bool force)
    {
        MoveTo(Data.DesiredHeight, force);
        InfoBox.Required.UpdateSectionsWithLimitedVariableSpace();
    }

    /// <summary>For a refresh of the whole box, which ends by sharing out the room anyway.</summary>
    public void Close(bool force) => MoveTo(0, force);

    public void CloseFromButton(bool force)
    {
        Close(force);
        InfoBox.Required.UpdateSectionsWithLimitedVariableSpace();
    }

    protected virtual void MoveTo(float height, bool force)
    {
        if (force || height != Data.TargetHeight) Data.MoveTo(height, force ? 0 : Seconds);
    }
}
