namespace Veltis.Ui;

/// <summary>
/// Size, weight and colour id of a kind of text. Vary one with <c>with</c>: <c>TextStyle.Body with { ColorID = "bad" }</c>.
/// </summary>
public sealed record TextStyle(int Size, FontWeight Weight = FontWeight.Regular, string? ColorID = "ink", bool Italic = false)
{
    public static readonly TextStyle Display = new(TypeScale.Display, FontWeight.SemiBold);
    public static readonly TextStyle Heading = new(TypeScale.Heading, FontWeight.SemiBold);
    public static readonly TextStyle Title = new(TypeScale.Title, FontWeight.SemiBold);
    public static readonly TextStyle Body = new(TypeScale.Body);
    public static readonly TextStyle Strong = new(TypeScale.Body, FontWeight.SemiBold);
    public static readonly TextStyle Soft = new(TypeScale.Body, ColorID: "ink_soft");
    public static readonly TextStyle Caption = new(TypeScale.Caption, ColorID: "ink_soft");

    /// <summary>Above a group of rows.</summary>
    public static readonly TextStyle Section = Caption with { Weight = FontWeight.SemiBold };
}
