using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Engine.Rendering;

/// <summary>
/// Sums up what the cameras of the window would draw, from the same values by which they know that a picture is still right. That takes a
/// small part of the time of drawing.
/// </summary>
internal sealed class FrameMark
{
    private static readonly PropertyInfo[] OfItem = typeof(DrawItem).GetProperties();
    private static readonly PropertyInfo[] OfLook = typeof(Look).GetProperties(BindingFlags.Public | BindingFlags.Instance);

    /// <summary>Most of what is drawn looks the same from one picture to the next.</summary>
    private readonly Dictionary<DrawItem, string> items = [];

    private readonly ConditionalWeakTable<object, string> contents = [];

    public string Take()
    {
        var cameras = new List<Camera>();
        Camera.CollectStack(null, cameras);
        var text = new StringBuilder(string.Create(CultureInfo.InvariantCulture, $"{Screen.Width} {Screen.Height}"));
        foreach (Camera camera in cameras)
        {
            var shot = new Shot();
            shot.Follow(camera);
            text.Append($"\n{shot.State} {shot.Bloom} {shot.Items.IsRoomClosed}");

            // Where two lie at the same depth their order counts, but that hangs on what was loaded first and not on the picture.
            foreach (string item in shot.Items.All.Select(TextOf).Order(StringComparer.Ordinal))
                text.Append('\n').Append(item);
        }
        return HashOf(Encoding.UTF8.GetBytes(text.ToString()));
    }

    private string TextOf(DrawItem item)
    {
        if (!items.TryGetValue(item, out string? text))
            items[item] = text = string.Join(' ', OfItem.Select(property => TextOf(property.GetValue(item))));
        return text;
    }

    private string? TextOf(object? value) => value switch
    {
        Renderer renderer => renderer.Object.Name,
        Mesh or Look or Picture => contents.GetValue(value, ContentOf),
        // Its own text is rounded to what a file can hold.
        Color color => TextOf(color.Vector),
        _ => Convert.ToString(value, CultureInfo.InvariantCulture),
    };

    private string ContentOf(object shared) => shared switch
    {
        Mesh mesh => HashOf([.. MemoryMarshal.AsBytes(mesh.Vertices), .. MemoryMarshal.AsBytes(mesh.Triangles)]),
        Picture picture => HashOf(picture.Pixels),
        _ => string.Join(' ', OfLook.Select(property => TextOf(property.GetValue(shared)))),
    };

    private static string HashOf(ReadOnlySpan<byte> bytes) => Convert.ToHexString(MD5.HashData(bytes));
}
