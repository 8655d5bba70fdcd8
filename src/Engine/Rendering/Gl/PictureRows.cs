namespace Engine.Rendering.Gl;

internal static class PictureRows
{
    /// <summary>Pictures count rows from the top and GL from the bottom. This turns either into the other.</summary>
    public static byte[] Flipped(byte[] pixels, int height)
    {
        byte[] flipped = new byte[pixels.Length];
        int rowLength = pixels.Length / height;
        for (int row = 0; row < height; row++)
            Array.Copy(pixels, row * rowLength, flipped, (height - 1 - row) * rowLength, rowLength);
        return flipped;
    }
}
