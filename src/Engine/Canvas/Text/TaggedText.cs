using System.Text;

namespace Engine.Canvas.Text;

/// <summary>Markup taken apart, so that its visible characters can be edited without ever cutting into a tag.</summary>
public sealed class TaggedText
{
    private readonly List<(int Position, string Tag)> tags = [];

    public TaggedText(string markup, bool isRichText = true)
    {
        var plain = new StringBuilder(markup.Length);
        for (int index = 0; index < markup.Length;)
        {
            if (isRichText && RichText.TryReadTag(markup, index, out var tag))
            {
                tags.Add((plain.Length, markup.Substring(index, tag.Length)));
                index += tag.Length;
            }
            else
            {
                plain.Append(markup[index++]);
            }
        }
        Plain = plain.ToString();
    }

    public string Plain { get; private set; }

    /// <summary>Replaces the visible characters from start to end. Tags inside the range stay, after the replacement.</summary>
    public void Replace(int start, int end, string replacement)
    {
        Plain = string.Concat(Plain.AsSpan(0, start), replacement, Plain.AsSpan(end));
        for (int i = 0; i < tags.Count; i++)
        {
            var (position, tag) = tags[i];
            bool staysWithEarlierText = position < start || (position == start && tag[1] == '/');
            if (!staysWithEarlierText)
                position = Math.Max(position, end) - (end - start) + replacement.Length;

            // Tags never change their order, even where an opening one moves on and a closing one would stay.
            tags[i] = (i > 0 ? Math.Max(position, tags[i - 1].Position) : position, tag);
        }
    }

    public override string ToString()
    {
        var markup = new StringBuilder();
        int written = 0;
        foreach (var (position, tag) in tags)
        {
            markup.Append(Plain, written, position - written).Append(tag);
            written = position;
        }
        return markup.Append(Plain, written, Plain.Length - written).ToString();
    }
}
