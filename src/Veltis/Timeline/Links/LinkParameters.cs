using System.Globalization;

namespace Veltis.Timeline;

/// <summary>The parameters of a share link, as "&amp;key=value&amp;key=value".</summary>
public sealed class LinkParameters(string text = "")
{
    public const string Scheme = "qxpath";

    private const string AndMarker = "UW", EqualsMarker = "YU";

    // None of the markers' letters is among the images, so no id can spell one.
    private const string IdLetters = "0123456789_abcdefghijklmnopqrstuvwxyz", IdImages = "KqTbMzGwHdXnRcLvJfPkSgNtBxDmFrZhCpAjE";

    /// <summary>"" for a parameter that is absent.</summary>
    public string this[string key] => GetValueBasedOnParameter(key, text);

    public string ID => DecodeID(this["i"]);

    /// <summary>The stop or slide, from 0.</summary>
    public int Place => Math.Max(0, Number("s"));

    public string Gender => this["g"] == "x" ? GenderController.Female : GenderController.Male;

    /// <summary>Null when the link has none, or a damaged one.</summary>
    public TimelineScript? View =>
        TimelineLinkFunctions.decode(this["c"]) is { Length: > 0 } script ? TimelineScript.StillOf(script) : null;

    /// <summary>As they travel: without the characters that mail programs and web pages would take apart.</summary>
    public string Marked => text.Replace("&", AndMarker).Replace("=", EqualsMarker);

    public static LinkParameters FromMarked(string payload) => new(payload.Replace(EqualsMarker, "=").Replace(AndMarker, "&"));

    public static string EncodeID(string unencodedValue) => Substitute(unencodedValue, IdLetters, IdImages);

    public static string DecodeID(string encodedValue) => Substitute(encodedValue, IdImages, IdLetters);

    public static string GetValueBasedOnParameter(string parameter, string input)
    {
        int at = input.IndexOf($"&{parameter}=", StringComparison.Ordinal);
        if (at < 0) at = input.IndexOf($"?{parameter}=", StringComparison.Ordinal);
        return at < 0 ? "" : input[(at + parameter.Length + 2)..].Split('&', 2)[0];
    }

    /// <summary>A blank when there is none.</summary>
    public static char GetNextCharacterBasedOnParameter(string parameter, string input) =>
        input.Split(parameter, 2) is [_, [var next, ..]] ? next : ' ';

    /// <summary>0 for what is absent or no whole number.</summary>
    public int Number(string key) =>
        int.TryParse(this[key], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number) ? number : 0;

    public LinkParameters Add(string key, object value)
    {
        text += FormattableString.Invariant($"&{key}={value}");
        return this;
    }

    /// <param name="place">Null where the id names the stop or slide itself.</param>
    public LinkParameters AddContent(string kind, string id, int? place = null)
    {
        Add("d", kind).Add("i", EncodeID(id));
        return place is { } index ? Add("s", index) : this;
    }

    /// <summary>The sex and the view that are on screen.</summary>
    public LinkParameters AddView() => Add("g", GenderController.Required.IsGenderMale() ? "y" : "x")
        .Add("c", TimelineLinkFunctions.encode(TimelineLinkFunctions.GenerateRestingTimeline()));

    public override string ToString() => text;

    private static string Substitute(string id, string from, string to) =>
        string.Concat(id.Select(letter => from.IndexOf(letter) is int place and >= 0 ? to[place] : letter));
}
