namespace Veltis.Media;

/// <summary>The clock of a scene that repeats one clip at a speed that can change.</summary>
public interface ISequencer
{
    /// <summary>In seconds.</summary>
    double Time { get; }

    /// <summary>In seconds at a time scale of 1; 0 without a clip.</summary>
    float ClipLength { get; }

    float TimeScale { get; }

    /// <summary>How far the present cycle has come, from 0 to just under 1; null when there is none.</summary>
    float? Progress =>
        ClipLength > 0 && TimeScale > 0 ? MathF.Min((float)(Time * TimeScale / ClipLength % 1), MathF.BitDecrement(1)) : null;
}
