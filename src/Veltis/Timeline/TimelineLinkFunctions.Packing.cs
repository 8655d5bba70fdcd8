using System.IO.Compression;
using System.Text;

namespace Veltis.Timeline;

// Scripts as they travel in links: compressed, then five bits a character.
public static partial class TimelineLinkFunctions
{
    /// <summary>No capitals, so a packed script can never hold the marks "UW" and "YU" that separate a link's parameters.</summary>
    private const string Alphabet = "abcdefghijklmnopqrstuvwxyz234567";
    private const int BitsPerCharacter = 5;

    /// <summary>Several times the longest script that can be captured. A few bytes of a hostile link could unpack to gigabytes.</summary>
    private const int LargestScript = 1 << 20;

    public static string getCurrentVersion() => "0";

    public static bool olderVersion(string linkVersion) =>
        linkVersion != "" && char.ToUpperInvariant(linkVersion[0]) < getCurrentVersion()[0];

    public static string encode(string script)
    {
        byte[] plain = Encoding.UTF8.GetBytes(script);
        byte[] packed = new byte[BrotliEncoder.GetMaxCompressedLength(plain.Length)];
        BrotliEncoder.TryCompress(plain, packed, out int length);
        return string.Concat(Regroup(packed.Take(length).Select(value => (int)value), 8, BitsPerCharacter, keepRest: true)
            .Select(value => Alphabet[value]));
    }

    /// <summary>Null for a text that was cut short, damaged or never made by <see cref="encode"/>.</summary>
    public static string? decode(string text)
    {
        if (!text.All(Alphabet.Contains))
            return null;

        byte[] packed = [.. Regroup(text.Select(letter => Alphabet.IndexOf(letter)), BitsPerCharacter, 8, keepRest: false)
            .Select(value => (byte)value)];
        byte[] plain = new byte[LargestScript];
        return BrotliDecoder.TryDecompress(packed, plain, out int length) ? Encoding.UTF8.GetString(plain, 0, length) : null;
    }

    /// <summary>Cuts one stream of bits into groups of another size.</summary>
    private static IEnumerable<int> Regroup(IEnumerable<int> groups, int fromBits, int toBits, bool keepRest)
    {
        int buffer = 0, bits = 0, mask = (1 << toBits) - 1;
        foreach (int group in groups)
        {
            buffer = buffer << fromBits | group;
            for (bits += fromBits; bits >= toBits; bits -= toBits)
                yield return buffer >> (bits - toBits) & mask;
        }
        if (keepRest && bits > 0)
            yield return buffer << (toBits - bits) & mask;
    }
}
