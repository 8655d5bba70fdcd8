/*
 * Checks the colours, themes and icons that the interface draws with. The contrast test blends
 * each colour over the stage of its theme and measures pairs by relative luminance. Other tests
 * switch the theme and look at ids and live widgets, or read the source and icon folders from
 * disk, so they need the project's files under ProjectRoot.
 */
using System.Text.RegularExpressions;

namespace Tests.Ui;

public class PaletteTests : CanvasTest
{
    private const string Grounds = "stage page panel panel_glass raised raised_pressed accent_soft";

    /// <summary>
    /// Every ink is measured on every ground of its row, in each theme. WCAG level AA asks for 4.5
    /// for normal text and 3 for parts such as outlines.
    /// </summary>
    [Theory]
    [InlineData("ink ink_soft accent", Grounds, 4.5)]
    [InlineData("good bad notice", "page panel raised", 4.5)]
    [InlineData("ink good", "good_soft", 4.5)]
    [InlineData("ink bad", "bad_soft", 4.5)]
    [InlineData("on_fill", "accent_fill accent_pressed good_fill bad_fill bad_pressed pulse_blue", 4.5)]
    [InlineData("white", "button_active button_transparent alert_green alert_green_opaque alert_blue alert_select_others", 4.5)]
    [InlineData("quiz_text_default quiz_text_correct quiz_text_incorrect",
        "quiz_choice_background_default quiz_choice_background_selected", 4.5)]
    [InlineData("outline accent_fill systems_tab_up", "page panel", 3)]
    public void Contrast_meets_level_AA_in_every_theme(string inks, string grounds, double least)
    {
        var weak = from theme in Theme.All
                   from ink in inks.Split(' ')
                   from ground in grounds.Split(' ')
                   let contrast = Contrast(Over(ink, theme), Over(ground, theme))
                   where contrast < least
                   select $"{ink} on {ground} ({theme}): {contrast:0.00}";
        // Failures are gathered into one string, so a single run names each weak pair with its
        // ratio.
        Assert.Equal("", string.Join("\n", weak));
    }

    [Fact]
    public void Ids_follow_the_theme_unless_they_name_one_and_unknown_ids_are_loud()
    {
        var light = ColorManager.GetBackgroundColor();
        Theme.Current = Theme.Black;
        Assert.Equal("bg_trans_2", ColorManager.GetBackgroundColorID());
        Assert.NotEqual(light, ColorManager.GetColor("bg_trans"));
        Assert.Equal(light, ColorManager.GetColor("bg_trans_1"));
        // Unknown ids, null included, give magenta instead of an exception, and no complaint is
        // logged.
        Assert.All([null, "", "nothing", ColorManager.GetBackgroundColorID("pink")],
            id => Assert.Equal(new Color(1, 0, 1), ColorManager.GetColor(id)));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void A_new_theme_reaches_hidden_widgets_and_keeps_what_was_faded()
    {
        var panel = Canvas.AddPanel("Panel").Hidden();
        var button = panel.AddIconButton("close", () => { });
        var faded = panel.AddFill("Faded", "raised").Set(it => it.Alpha = 0.25f);
        List<string> heard = [];
        Theme.Changed.Add(heard.Add);

        // The theme is changed through the stored preference and not through Theme.Current; the
        // frames give it time to be noticed, and listeners must hear it once.
        Preferences.SetString(Theme.PreferenceKey, Theme.Black);
        Frames(2);
        Assert.Equal([Theme.Black], heard);
        Assert.Equal((ColorManager.GetColor("panel_2"), ColorManager.GetColor("line_2")), (panel.Color, panel.BorderColor));
        Assert.Equal(ColorManager.GetColor("ink_2"), button.image!.Color);
        Assert.Equal(ColorManager.GetColor("raised_2").WithAlpha(0.25f), faded.Color);
    }

    [Fact]
    public void Every_colour_and_icon_that_the_code_names_exists()
    {
        string code = string.Concat(Directory.GetFiles(Path.Combine(ProjectRoot, "src/Veltis"), "*.cs", SearchOption.AllDirectories)
            .Select(File.ReadAllText));
        // Finds quoted words that follow one of the given code patterns. A literal followed by "
        // +" is skipped, since it is just the start of an id built at run time.
        IEnumerable<string> Named(string before) =>
            Regex.Matches(code, $@"(?:{before})""(\w+)""(?! \+)").Select(match => match.Groups[1].Value).Distinct();

        // For example, AddFill("Faded", "raised") yields "raised": the first argument is matched
        // as part of the prefix.
        var colors = Named(@"GetColor\(|(?:[cC]olor|Border|Shadow)ID(?: =|:) |AddFill\(""[^""]*"", ");
        var icons = Named(@"Icons\.Get\(|Add(?:Icon|IconButton|ToolButton)\(|\bicon: ");
        // Two known names prove that the patterns still match; with empty lists the checks below
        // would pass without testing anything.
        Assert.Contains("search_veil", colors);
        Assert.Contains("chevron_down", icons);
        Assert.DoesNotContain(colors, id => !ColorManager.Has(id));
        Assert.DoesNotContain(icons, name => Icons.Get(name) == null);
    }

    [Fact]
    public void Every_drawing_can_be_read()
    {
        string[] files = Directory.GetFiles(Path.Combine(ProjectRoot, "content/icons"), "*.svg", SearchOption.AllDirectories);
        Assert.NotEmpty(files);
        Assert.All(files, file => Sprite.FromSvg(File.ReadAllText(file)));
    }

    /// <summary>What a colour looks like on the stage of its theme.</summary>
    private static Color Over(string id, string theme)
    {
        // An unknown id would come back as magenta and be measured like a real colour, so it is
        // stopped here.
        Assert.True(ColorManager.Has(id), id);
        // The theme's number at the end of the id picks that theme's colour without switching the
        // current theme.
        var color = ColorManager.GetColor($"{id}_{Theme.Number(theme)}");
        return Color.Lerp(ColorManager.GetColor($"stage_{Theme.Number(theme)}"), color, color.A);
    }

    /// <summary>
    /// The lighter colour goes on top, so the order of arguments does not matter. Equal colours
    /// give 1, black on white gives 1.05 / 0.05 = 21.
    /// </summary>
    private static double Contrast(Color a, Color b) =>
        (Math.Max(Luminance(a), Luminance(b)) + 0.05) / (Math.Min(Luminance(a), Luminance(b)) + 0.05);

    private static double Luminance(Color color) => 0.2126 * Linear(color.R) + 0.7152 * Linear(color.G) + 0.0722 * Linear(color.B);

    /// <summary>
    /// Turns an sRGB channel from 0 to 1 into linear light, as luminance needs: 0.5 becomes about
    /// 0.21.
    /// </summary>
    private static double Linear(float channel) => channel <= 0.04045 ? channel / 12.92 : Math.Pow((channel + 0.055) / 1.055, 2.4);
}
