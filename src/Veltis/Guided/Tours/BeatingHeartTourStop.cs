/*
 * Extends a tour stop with the settings of the beating heart. The constructor reads them from a
 * content entry, with a default for most missing fields, and GenerateJSON writes them back under
 * the same keys. AsShownNow returns a copy that carries the panel's present settings. A new
 * setting therefore belongs in the constructor and in GenerateJSON under one key, or it is lost
 * when a stop is written and read again.
 */
namespace Veltis.Guided;

/// <summary>A stop that also says how the heart beats and what is shown of its work.</summary>
public sealed class BeatingHeartTourStop : ModelTourStop
{
    public new const string Type = "beatingHeartTourStop";

    /// <summary>
    /// The type is set after the chained constructor has run, since an empty entry names none.
    /// </summary>
    public BeatingHeartTourStop() : this(Json.None) => ContentTypeID = Type;

    public BeatingHeartTourStop(Json entry) : base(entry)
    {
        var fields = entry["fields"];
        // A missing, infinite or NaN number gives the default, so NaN for "animationEnd" becomes
        // 84. Negative numbers pass through.
        float Frame(string key, float absent) => fields[key].Exists && float.IsFinite(fields[key].Float) ? fields[key].Float : absent;

        // Taken as written, with no limits applied here.
        BPM = fields["bpm"].Exists ? fields["bpm"].Int : 64;
        // These flags default to on, so an entry must say false outright to switch one off.
        BloodOn = Flag(fields["blood"], absent: true);
        BloodArrowsOn = Flag(fields["bloodArrows"], absent: true);
        ConductionOn = Flag(fields["conduction"], absent: true);
        HeartSoundsOn = fields["heartSounds"].Bool;
        HeartSoundsEnabled = Flag(fields["heartSoundsEnabled"], absent: true);
        EKGOn = fields["ekg"].Bool;
        (StartFrame, EndFrame) = (Frame("animationStart", absent: 0), Frame("animationEnd", absent: 84));
        PlayOnStart = Flag(fields["playOnStart"], absent: true);
        LoopWhenDone = Flag(fields["animationLoop"], absent: true);
        SavedStartFrame = Frame("savedStartFrame", absent: -1);
        // The default offers 16 on its own, then 40 to 100 in steps of 4, which includes the
        // default rate of 64 (40 + 6 × 4).
        BPMDialRange = fields["bpmDialRange"].TextOrNull ?? "16|40-100:4";
    }

    public int BPM { get; set; }
    public bool BloodOn { get; set; }
    public bool BloodArrowsOn { get; set; }
    public bool ConductionOn { get; set; }
    public bool HeartSoundsOn { get; set; }

    /// <summary>Whether the user may switch the sounds.</summary>
    public bool HeartSoundsEnabled { get; set; }

    public bool EKGOn { get; set; }
    public float StartFrame { get; set; }
    public float EndFrame { get; set; }
    public bool PlayOnStart { get; set; }
    public bool LoopWhenDone { get; set; }

    /// <summary>Where the heart stood when the stop was saved; -1 for one that was not.</summary>
    public float SavedStartFrame { get; set; }

    /// <summary>The rates that the dial offers, parted by "|": one rate, "A-B", or "A-B:step".</summary>
    public string BPMDialRange { get; set; }

    public override ModelTourStop AsShownNow()
    {
        var copy = (BeatingHeartTourStop)base.AsShownNow();
        // The panel's settings count just when it has this very stop loaded; otherwise they would
        // belong to another stop, and the copy keeps the stored values.
        if (BeatingHeartController.instance is { } panel && panel.LoadedStop == this) panel.CopySettingsTo(copy);
        return copy;
    }

    public override Json GenerateJSON() => With(base.GenerateJSON(),
        ("bpm", BPM), ("blood", BloodOn), ("bloodArrows", BloodArrowsOn), ("conduction", ConductionOn), ("heartSounds", HeartSoundsOn),
        ("heartSoundsEnabled", HeartSoundsEnabled), ("ekg", EKGOn), ("animationStart", StartFrame), ("animationEnd", EndFrame),
        ("playOnStart", PlayOnStart), ("animationLoop", LoopWhenDone), ("savedStartFrame", SavedStartFrame),
        ("bpmDialRange", BPMDialRange));
}
