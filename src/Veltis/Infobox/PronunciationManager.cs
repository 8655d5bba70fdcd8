using Engine.Audio;

namespace Veltis.Infobox;

/// <summary>Speaks the name of a structure, and keeps the button that asked for it lit meanwhile.</summary>
[MainScenePart]
public sealed class PronunciationManager : Singleton<PronunciationManager>
{
    /// <summary>Clips recorded by hand take the place of the synthesised ones.</summary>
    private const string RecordedFolder = "universal_assets/audio/", SpokenFolder = "Contentful/pronunciations/";

    private string currentVOName = "";
    private Sound? currentVO;
    private AnimatedButton? currentAudioButton;
    private ToggleCS? buttonRestoreTarget;

    /// <summary>The first of these cameras is active only while the body stands in the user's room.</summary>
    public static SoundPlayer? soundSource => (World.Find("First Person Camera") ?? World.Find("Main Camera"))?.Get<SoundPlayer>();

    /// <summary>A build without a speech synthesiser has the names of the clips in its records, but not the clips.</summary>
    public static bool doesSoundExistForObject(string objectName) =>
        StructureManager.structureList.GetValueOrDefault(guiMenu.Required.TextIDOf(objectName))?.fields.pronunciation
            is { Length: > 0 } name && PathOf(name.Replace(".mp3", "")) != null;

    /// <summary>Cuts off a sound that is still playing. Without a clip nothing happens.</summary>
    public void playSound(string objectID, AnimatedButton button, bool idIsClipName = false)
    {
        if (!Play(objectID, idIsClipName)) return;
        if (currentAudioButton != button) ReleaseButton();
        currentAudioButton = button;
        button.TurnOn();
    }

    public void playSound(string objectID, ToggleCS buttonObj, bool idIsClipName = false)
    {
        if (!Play(objectID, idIsClipName)) return;
        ReleaseToggle();
        buttonRestoreTarget = buttonObj;
        buttonObj.setState(true);
    }

    protected override void Begin() => ContentLauncher.Required.Opening.Add(this, () => soundSource?.Stop());

    protected override void Step()
    {
        if ((currentAudioButton == null && buttonRestoreTarget == null) || soundSource is not { IsPlaying: false }) return;
        ReleaseButton();
        ReleaseToggle();
    }

    private static string? PathOf(string clip) => Array.Find([RecordedFolder + clip, SpokenFolder + clip], Resources.Exists);

    private bool Play(string objectID, bool idIsClipName)
    {
        Log.Message("objectID: " + objectID);
        if (objectID.Contains('@')) objectID = objectID[1..];
        string? name = idIsClipName ? objectID : StructureManager.getStructureJSONByObjectID(objectID)?.fields.pronunciation;
        if (string.IsNullOrEmpty(name)) return false;
        if (name.Contains(".mp3"))
        {
            name = name.Replace(".mp3", "");
            Log.Message("Removing .mp3 from " + name);
        }
        Log.Message($"Playing clip: {name} for {objectID}");

        if (currentVO == null || currentVOName != name)
            (currentVOName, currentVO) = (name, PathOf(name) is { } path ? Sound.Load(path) : null);
        if (currentVO == null || soundSource is not { } source) return false;
        source.Sound = currentVO;
        source.Play();
        if (source.LacksDevice) SlidingAlertManager.Required.NoSoundDeviceAlert();
        return true;
    }

    private void ReleaseToggle()
    {
        if (buttonRestoreTarget.Alive()) buttonRestoreTarget.setState(false);
        buttonRestoreTarget = null;
    }

    private void ReleaseButton()
    {
        // The selection may have moved on to a structure without a sound, whose button must stay disabled.
        if (currentAudioButton.Alive() && currentAudioButton.IsOn()) currentAudioButton.TurnOff();
        currentAudioButton = null;
    }
}
