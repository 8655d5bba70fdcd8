namespace Veltis.Content;

/// <summary>How texts look in one language. Size and line spacing count only above 0.</summary>
public sealed record LocalizedTextData(string languageString = "", int fontSize = 0, float rotation = 0)
{
    public float lineSpacing { get; init; }
    public Font? font { get; init; }
    public bool iPhoneOnly { get; init; }
    public bool iPadOnly { get; init; }
}
