using Engine.Audio;

namespace Veltis.Media;

// The sound is one beat long and goes round by itself. Switched off it plays on in silence, so it comes back in step.
public sealed partial class PlayableSceneController
{
    private const string SoundFolder = "universal_assets/audio/beating_heart/";

    /// <summary>In seconds. A device tells its position in steps of nearly this length, which the picture must not take over.</summary>
    private const float LargestDrift = 0.03f;

    private readonly int[] m_bpmsWithAudioFiles =
        [.. (Resources.LoadText(SoundFolder + "supported_bpms") ?? "").Split('|').Select(BPMDial.WholeNumber).Where(bpm => bpm > 0)
            .Order()];

    private bool m_userHasMuted, m_audioMutedFromOverlay;

    public bool Muted
    {
        get => m_userHasMuted || m_audioMutedFromOverlay;
        set
        {
            m_userHasMuted = value;
            Voice.Mute = Muted;
        }
    }

    private SoundPlayer Voice => scene.Voice;

    /// <summary>Half way between two, the higher; -1 when there are no sounds.</summary>
    public int FindClosestSupportedAudioFileForBPM(int bpm) =>
        m_bpmsWithAudioFiles.Reverse().DefaultIfEmpty(-1).MinBy(supported => Math.Abs((long)supported - bpm));

    public void PlayAudio()
    {
        if (!IsPlaying || LoadedStop == null || Panel is not { HeartSoundsEnabled: true }) return;
        CueSound();
        Voice.Play();
    }

    public void StopAudio() => Voice.Pause();

    /// <summary>The heart is not heard while a screen lies over it.</summary>
    public void ScreenOverlayHandler()
    {
        m_audioMutedFromOverlay = SlidingScreens.Front != null;
        Voice.Mute = Muted;
    }

    public void ExitAndCleanUp()
    {
        Pause();
        Voice.Sound = null;
    }

    private void ChooseSound()
    {
        int nearest = FindClosestSupportedAudioFileForBPM(BPM);
        var sound = (nearest > 0 ? Sound.Load($"{SoundFolder}heart_beat_{nearest}") : null) ?? Voice.Sound;
        float pitch = (float)(sound?.Seconds ?? 0) / BeatSeconds;

        // A sound that cannot keep up with the rate would drag the picture along.
        Voice.Sound = pitch is >= SoundPlayer.SlowestRate and <= SoundPlayer.FastestRate ? sound : null;
        Voice.Rate = pitch;
        PlayAudio();
    }

    private void CueSound() => Voice.Position = currentTime / BeatSeconds % 1 * (Voice.Sound?.Seconds ?? 0);

    /// <summary>
    /// The device keeps time while a slow machine loses some. The picture catches up, since a jump in the sound would be heard.
    /// </summary>
    private float InStepWithSound(float time)
    {
        if (!Voice.IsPlaying) return time;
        float drift = MathF.IEEERemainder((float)Voice.Position / Voice.Rate - time, BeatSeconds);
        return MathF.Abs(drift) > LargestDrift ? time + drift : time;
    }
}
