// What each renderer looks like now: one row of two texels, 256 rows side by side in a line of the texture.
uniform sampler2D table;

const int TintColumn = 0;
const int PickColumn = 1;

vec4 tableEntry(float row, int column)
{
    int index = int(row);
    return texelFetch(table, ivec2((index & 255) * 2 + column, index >> 8), 0);
}
