/*
 * Turns a Sound into WAV bytes and back. Encode writes a 44-byte header, then the samples as
 * 16-bit integers or μ-law bytes. The Decode that takes a whole file walks its chunks, remembers
 * "fmt " and passes it with "data" to the other Decode, which picks a conversion by format code
 * and bit width. Input that does not fit gives null.
 */
using System.Runtime.InteropServices;
using static System.Buffers.Binary.BinaryPrimitives;

namespace Engine.Audio;

/// <summary>Plain and μ-law WAV files.</summary>
public static class Wave
{
    private const int Integers = 1, Floats = 3, MuLaw = 7;

    /// <summary>Added before μ-law takes the logarithm, so that it has one for silence too.</summary>
    private const int MuLawBias = 0x84;

    /// <summary>16 bits a sample, or when <paramref name="small"/> 8 bits of μ-law, which is enough for speech.</summary>
    public static byte[] Encode(Sound sound, bool small = false)
    {
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        int width = small ? 1 : 2, size = sound.Samples.Length * width;
        writer.Write("RIFF"u8);
        // The size counts what follows this field: the remaining 36 bytes of header and the
        // samples.
        writer.Write(36 + size);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)(small ? MuLaw : Integers));
        writer.Write((short)sound.Channels);
        writer.Write(sound.SampleRate);
        writer.Write(sound.SampleRate * sound.Channels * width);
        writer.Write((short)(sound.Channels * width));
        writer.Write((short)(8 * width));
        writer.Write("data"u8);
        writer.Write(size);
        foreach (float sample in sound.Samples)
        {
            // A sample of 1 scales to 32768, one more than a short holds, hence the clamp.
            short whole = (short)Math.Clamp(MathF.Round(sample * 32768), -32768, 32767);
            if (small) writer.Write(ToMuLaw(whole));
            else writer.Write(whole);
        }
        return file.ToArray();
    }

    private static byte ToMuLaw(int sample)
    {
        // The bias makes the size at least 132, so the exponent starts at 0; the cap at 32767
        // keeps it to 7. For 1000 the size is 1132, the exponent 3 and the low four bits 1, which
        // inverted gives 0xCE.
        int size = Math.Min(Math.Abs(sample) + MuLawBias, short.MaxValue), exponent = int.Log2(size) - 7;
        return (byte)~((sample < 0 ? 0x80 : 0) | (exponent << 4) | ((size >> (exponent + 3)) & 0x0F));
    }

    private static float FromMuLaw(byte code)
    {
        // Undoes ToMuLaw up to rounding: 0xCE inverts to exponent 3 and low bits 1, so (8 + 132)
        // << 3 less the bias is 988, where 1000 went in.
        int bits = ~code, size = ((((bits & 0x0F) << 3) + MuLawBias) << ((bits >> 4) & 7)) - MuLawBias;
        return ((bits & 0x80) == 0 ? size : -size) / 32768f;
    }

    internal static Sound? Decode(ReadOnlySpan<byte> file)
    {
        if (file.Length < 12 || !file.StartsWith("RIFF"u8) || !file[8..].StartsWith("WAVE"u8)) return null;
        ReadOnlySpan<byte> format = default;
        for (var rest = file[12..]; rest.Length >= 8;)
        {
            // A file that was written to a pipe names a size that it could not know yet.
            var chunk = rest.Slice(8, (int)Math.Min(ReadUInt32LittleEndian(rest[4..]), rest.Length - 8));
            if (rest.StartsWith("fmt "u8)) format = chunk;
            // The format has to come before the data, and needs 16 bytes because the bit width is
            // read at offset 14.
            if (rest.StartsWith("data"u8)) return format.Length >= 16 ? Decode(format, chunk) : null;
            // Chunks are padded to even length, so one of 5 bytes advances by 14; the minimum
            // covers a last chunk without its padding.
            rest = rest[Math.Min(rest.Length, 8 + chunk.Length + chunk.Length % 2)..];
        }
        return null;
    }

    private static Sound? Decode(ReadOnlySpan<byte> format, ReadOnlySpan<byte> data)
    {
        int channels = ReadInt16LittleEndian(format[2..]);
        float[]? samples = (ReadInt16LittleEndian(format), ReadInt16LittleEndian(format[14..])) switch
        {
            (Integers, 8) => Array.ConvertAll(data.ToArray(), sample => (sample - 128) / 128f),
            (Integers, 16) => Array.ConvertAll(MemoryMarshal.Cast<byte, short>(data).ToArray(), sample => sample / 32768f),
            (MuLaw, 8) => Array.ConvertAll(data.ToArray(), FromMuLaw),
            (Floats, 32) => MemoryMarshal.Cast<byte, float>(data).ToArray(),
            _ => null,
        };
        if (samples == null || channels < 1) return null;
        // Cuts off an incomplete last frame: 7 samples in 2 channels leave 6.
        return new(samples[..(samples.Length / channels * channels)], ReadInt32LittleEndian(format[4..]), channels);
    }
}
