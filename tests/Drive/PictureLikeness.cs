namespace Drive;

/// <summary>Compares pictures closely enough to notice a missing word, and loosely enough for another graphics driver.</summary>
internal static class PictureLikeness
{
    private const int KeptSide = 640, ChannelTolerance = 20;
    private const double ShareTolerance = 0.0003;

    /// <summary>The size at which pictures are kept and compared.</summary>
    public static Picture Reduce(Picture picture)
    {
        int factor = (Math.Max(picture.Width, picture.Height) + KeptSide - 1) / KeptSide;
        return factor == 1 ? picture : picture.Scaled(picture.Width / factor, picture.Height / factor);
    }

    /// <summary>Null when they are alike.</summary>
    public static string? Difference(Picture kept, Picture taken)
    {
        if ((kept.Width, kept.Height) != (taken.Width, taken.Height)) return "the size differs from the kept picture";
        int differing = 0;
        for (int at = 0; at < kept.Pixels.Length; at += 4)
        {
            bool Differs(int channel) => Math.Abs(kept.Pixels[at + channel] - taken.Pixels[at + channel]) > ChannelTolerance;
            if (Differs(0) || Differs(1) || Differs(2)) differing++;
        }
        return differing > ShareTolerance * kept.Width * kept.Height ? $"{differing} pixels differ from the kept picture" : null;
    }
}
