/*
 * Checks the views that paint landmarks on a bone, a tooth, or an area of brain or skin, and
 * answer a tap with the landmark's name. A landmark is known by its colour in the painted map:
 * TapColor hands a colour to the open view, which looks up the matching row of its table. Show
 * opens a view and waits until it is painted, and most other helpers build on it. Sight draws the
 * meshes in memory to count how many pixels a colour covers, so that landmarks too small for a
 * finger are found without a window.
 */
using Tests.Infobox;

namespace Tests.Modes;

public class LandmarkTests : InfoBoxTest
{
    /// <summary>
    /// One structure each with a view in Bones, Teeth and Areas, in this order.
    /// </summary>
    private const string Scapula = "000982", Tooth = "400030", Hemisphere = "450000";

    private static LandmarkManager Bones => LandmarkManager.Required;
    private static GenericLandmarkManager Areas => GenericLandmarkManager.Required;
    private static DentalDetailsManager Teeth => DentalDetailsManager.Required;

    /// <summary>
    /// Not narrowed to visible structures, so paint left on a hidden one is found too.
    /// </summary>
    private static Renderer[] Painted => [.. Main_QX.Required.AllRenderers.Where(leaf => leaf.ShowsMap)];

    [Fact]
    public void EveryLandmarkOfABoneCanBeTappedAndAnswersWithItsName() => TapAll(Bones);

    [Fact]
    public void EveryAreaOfBrainAndSkinCanBeTappedAndAnswersWithItsName() => TapAll(Areas);

    [Fact]
    public void EveryLandmarkOfAToothCanBeTappedAndAnswersWithItsName() => TapAll(Teeth);

    [Fact]
    public void EveryStructureIsShownAndNamedAsThatOfItsOwnSide()
    {
        Seconds(2);
        string[] faults = [.. OnOtherSide(Bones), .. OnOtherSide(Areas), .. OnOtherSide(Teeth)];
        Assert.True(faults.Length == 0, string.Join('\n', faults));
    }

    [Fact]
    public void TheDetailsButtonShowsTheBoneAloneAndExitLeadsBack()
    {
        Describe(null);
        Tap(Scapula);
        Settle();
        // Kept for the comparison after Exit, which must bring back the visible structures and the
        // camera as well as the selection.
        var (before, pose) = (Visible, ObjectInspectionCamera.Required.Pose);

        Go("Details");
        Assert.Equal([Scapula], Visible);
        Assert.Single(Painted);

        Go("Exit");
        Assert.Equal(before, Visible);
        Assert.Empty(Painted);
        // A mesh that stood in for the bone's own must be gone with the view.
        Assert.Null(Structure(Scapula).Get<Renderer>()!.Substitute);
        Assert.True(ObjectInspectionCamera.Required.Pose.IsAt(pose));
        Assert.Equal(Structure(Scapula), Selecting.LastSelectedObject);
    }

    [Fact]
    public void ASecondTapAndATapBesideTheBoneLetGo()
    {
        Show(Bones, Scapula);
        TableDataRecord first = Bones.currTableData[0], second = Bones.currTableData[1];

        // In turn: the first is chosen, the second replaces it, the second again lets go, the
        // second is chosen anew, and black, which belongs to no landmark, lets go.
        foreach (var (pick, held) in new (Color, TableDataRecord?)[]
            { (first.color, first), (second.color, second), (second.color, null), (second.color, second), (Color.Black, null) })
        {
            TapColor(pick);
            Assert.Equal(held, Bones.currentLandmarkData);
        }
        Settle();
        Assert.Equal(Color.Black, Bones.Paint!.TargetSelectionColor);
    }

    /// <summary>
    /// The limit is tried from both sides: 34 steps off in green still gives row 0, while 35 steps
    /// off matches no row and gives -1.
    /// </summary>
    [Theory]
    [InlineData(34, 0)]
    [InlineData(35, -1)]
    public void APickMayBeALittleOffItsColour(int off, int row)
    {
        TableDataRecord red = new("", "", "", "red", Color.FromBytes(255, 0, 0));

        Assert.Equal(row, LandmarkManager.Match([red], Color.FromBytes(255, off, 0), ""));
    }

    [Fact]
    public void OneViewAfterAnotherLeavesNothingPainted()
    {
        Show(Bones, Scapula);
        Show(Teeth, Tooth);
        Show(Areas, Hemisphere);
        // Opening a view ends the one before it, without a call to Leave.
        Assert.Equal((false, false, true), (Bones.IsOn, Teeth.IsOn, Areas.IsOn));
        Assert.All(Painted, leaf => Assert.NotEqual(Structure(Scapula), leaf.Object));

        Areas.Leave(replay: true);
        Assert.Empty(Painted);
        Assert.Null(Selecting.PaintedView);
        // The history must not stay halted once the last view is gone, nor may a painted view stay
        // registered for selection.
        Assert.False(HistoryManager.Required.IsHistoryHalted());
    }

    [Fact]
    public void AToothsButtonsChangeItsLandmarks()
    {
        Describe(Tooth);
        Go("Details");
        Go("Cusps");
        TableDataRecord cusp = Teeth.currTableData.First(row => row.LiesIn("cusps"));
        TapColor(cusp.color);
        Assert.Equal(cusp, Teeth.currentLandmarkData);

        Go("Surfaces");
        // Changing to another set of landmarks also drops the chosen one.
        Assert.Equal((DentalDetailsState.Surfaces, null), (Teeth.currentState, Teeth.currentLandmarkData));
        Go("Exit");
        Assert.Equal("", guiMenu.Required.GetCurrExtraScene());
    }

    [Fact]
    public void TheChosenLandmarkFollowsTheLanguage()
    {
        Show(Bones, Scapula);
        TapColor(Bones.currTableData.Single(row => row.name == "Coracoid process").color);
        string english = Names.primaryText.Text;

        // Nothing is tapped after this: the landmark stays chosen and its shown name has to change
        // by itself.
        Speak("ja");
        Seconds(2);

        Assert.Equal(("Coracoid process", "<b>烏口突起</b>"), (english, Names.primaryText.Text));
    }

    [Fact]
    public void EveryLandmarkIsNamedInEveryLanguage()
    {
        // Reads the tables afresh at each call, so the same call gives the new names after a
        // change of language.
        string[] Names() => [.. Bones.allTableData.Concat(Areas.allTableData).Concat(Teeth.allTableData)
            .SelectMany(table => table.Value).Select(row => row.name)];
        // The teeth must have been loaded, or their names would be missing from the first list and
        // the counts would differ.
        Until(() => Teeth.allViews.Count > 0);
        Seconds(2);
        string[] english = Names();
        Assert.DoesNotContain(english, name => name.Contains('_'));

        Speak("zh-Hans");
        Seconds(2);

        Assert.Equal(english.Length, Names().Length);
        // Stricter than a comparison row by row: no English name may turn up anywhere among the
        // Chinese ones.
        Assert.Empty(english.Intersect(Names()));
    }

    /// <summary>
    /// Case does not count. The whole English name ranks highest with 1025 and its first word
    /// follows with 513. Of the Latin forms, the two words in order get 17 and the later word alone
    /// gets 9.
    /// </summary>
    [Theory]
    [InlineData("coracoid process", 1025)]
    [InlineData("CORACOID", 513)]
    [InlineData("processus coracoid", 17)]
    [InlineData("coracoideus", 9)]
    public void AHitRanksByWhereTheQueryStands(string query, int priority)
    {
        Show(Bones, Scapula);

        Assert.Equal(priority, (int)Bones.Search(query).First(hit => hit.id == Scapula).priority);
    }

    [Fact]
    public void ATileOpensItsBoneWithTheLandmarkChosen()
    {
        Show(Bones, TibiaLeft);
        PemrodAsset hit = Bones.Search("acromion").First(hit => hit.id == Scapula);

        // The tile is given only the hit's system and id, and must still open with the acromion
        // chosen. Another bone is open at first, so the view has to change as well.
        new BonyLandmarksContent(hit.system!, hit.id!).OnClick();
        Seconds(2);

        Assert.Equal((Scapula, "Acromion"), (Bones.landmarkViewID, Names.primaryText.Text));
    }

    [Theory]
    [InlineData("Tibial tuberosity", false)]
    [InlineData("Soleal line", true)]
    public void ALandmarkChosenFromAListIsTurnedTowardTheEye(string name, bool isBehind)
    {
        Show(Bones, TibiaLeft);

        // The view is opened twice because its table can be searched only once it is open. A name
        // that is not in the table would give -1, which chooses nothing.
        Show(Bones, TibiaLeft, Bones.currTableData.ToList().FindIndex(row => row.name == name));
        Seconds(2);

        // A negative z direction means that the camera looks from behind.
        Assert.Equal(isBehind, ObjectInspectionCamera.Required.MainCamera.Object.Forward.Z < 0);
    }

    [Fact]
    public void ALandmarksNameIsASearchWordOfItsBone() =>
        Assert.Contains(AnatomySearch.Instance.PerformSearch("glenoid cavity", null, out _), hit => hit.id == Scapula);

    [Fact]
    public void AStructureWithoutAViewChangesNothing()
    {
        Describe(TibiaLeft);
        string[] before = Visible;

        // Bones has no view for this id, so the call must end before it halts the history or hides
        // anything.
        Bones.Launch(BicepsShortHead, 0);
        Seconds(1);

        Assert.False(Bones.IsOn || HistoryManager.Required.IsHistoryHalted());
        Assert.Equal(before, Visible);
    }

    /// <summary>
    /// The wait lets the view open, change or close before the next step looks at it.
    /// </summary>
    private static void Go(string button)
    {
        Click(button);
        Seconds(2);
    }

    /// <summary>
    /// Skips reading the colour from the screen: it is handed to the open view, and the usual
    /// select event acts on it. A landmark view must be open, as PaintedView is null without one.
    /// </summary>
    private static void TapColor(Color color)
    {
        Selecting.PaintedView!.SaveSelectionColor(new Rgb(Byte(color.R), Byte(color.G), Byte(color.B)));
        Selecting.SelectEvent();
        Frames(2);

        // Rounded because a plain cast cuts: a channel that comes to 50.99 would become 50 instead
        // of 51.
        static byte Byte(float channel) => (byte)MathF.Round(channel * 255);
    }

    /// <summary>
    /// Waits until the view is known, opens it and waits until it is painted. A row of -1 chooses
    /// no landmark. The first wait cannot succeed for an id that has no view here.
    /// </summary>
    private static void Show<TSelf, TView>(LandmarkViews<TSelf, TView> views, string id, int row = -1)
        where TSelf : LandmarkViews<TSelf, TView>
        where TView : LandmarkViewJSON
    {
        Until(() => views.allViews.ContainsKey(id));
        views.Launch(id, row);
        Until(() => views.landmarkViewID == id && views.finishedAssigningTextures);
        Settle();
    }

    /// <summary>
    /// Yields a text when the title differs from the structure's name, and another when the wrong
    /// side is shown. It is lazy: the views open as the caller reads the results.
    /// </summary>
    private static IEnumerable<string> OnOtherSide<TSelf, TView>(LandmarkViews<TSelf, TView> views)
        where TSelf : LandmarkViews<TSelf, TView>
        where TView : LandmarkViewJSON
    {
        Assert.NotEmpty(views.allViews);
        foreach (string id in views.allViews.Keys.ToList())
        {
            Show(views, id);
            string name = StructureManager.GetStructureName(id)!, title = ((IInfoBoxSource)views).Title!;
            if (title != name) yield return $"{name} is called {title}";
            // Without a scene of its own, a view must isolate the very structure of that id. In a
            // scene there is no such object to compare, so the side is judged from the tooth's
            // shape and held against the ending of its name.
            if (views.currentView!.fields.scene == "" ? views.isolatedObject != Structure(id) : IsLeftTooth(name) != name.EndsWith(", L"))
                yield return $"{name} is not what is shown";
        }
    }

    /// <summary>Told by the way in which its surfaces follow one another.</summary>
    private static bool IsLeftTooth(string name)
    {
        Teeth.GoToSurfacesView();
        // The mean place of the vertices in the faces that carry these surfaces' colours. Without
        // arguments, or when no row matches, no colour is left to filter by and the whole tooth is
        // averaged.
        Vector3 Middle(params string[] surfaces)
        {
            Color[] colors = [.. Teeth.currTableData.Where(row => row.LiesIn("surfaces") && surfaces.Contains(row.ID)).Select(row => row.color)];
            Vector3[] places = [.. Teeth.Paint!.Faces(color => colors.Length == 0 || colors.Contains(color))
                .SelectMany(part => part.Mesh.Vertices.ToArray(), (part, vertex) => Vector3.Transform(vertex.Position, part.World))];
            return places.Aggregate(Vector3.Zero, (sum, place) => sum + place) / places.Length;
        }

        // Three directions of the tooth: toward the middle of the jaw, toward lip or cheek, and
        // toward the bite. Surfaces are named in pairs because front and back teeth, or upper and
        // lower ones, use different names for the same side.
        Vector3 mesial = Middle("mesial_surface") - Middle("distal_surface"),
            outward = Middle("buccal_surface", "labial_surface") - Middle("palatal_surface", "lingual_surface"),
            biting = Middle("occlusal_surface", "incisal_edge") - Middle();
        // The product's sign turns over between left and right, and again between upper and lower.
        // With mesial (1,0,0), outward (0,1,0) and biting (0,0,1) it is 1, so an upper tooth is a
        // left one and a lower tooth is not.
        return Vector3.Dot(mesial, Vector3.Cross(outward, biting)) > 0 == name.StartsWith("Upper");
    }

    private static void TapAll<TSelf, TView>(LandmarkViews<TSelf, TView> views)
        where TSelf : LandmarkViews<TSelf, TView>
        where TView : LandmarkViewJSON
    {
        Seconds(2);
        Assert.NotEmpty(views.allViews);
        List<string> faults = [];
        foreach (var (id, rows) in views.allTableData.ToList())
        {
            // Rows of one subview are visible together, so they share one drawing. Index keeps a
            // row's place in the full table, which Show needs to open the right subview.
            foreach (var subview in rows.Index().GroupBy(row => row.Item.Subview))
            {
                Show(views, id, subview.First().Index);
                // Show has chosen the first row, and a second tap on the same colour lets go.
                // Without this step the first tap below would clear that landmark instead of
                // choosing it.
                TapColor(Color.Black);
                // A view with a scene of its own is drawn from that scene, any other from the
                // whole body.
                var seen = Sight.Of(ExtraScenes.Required.Root?.GetAllInChildren<Renderer>().ToArray() ?? Main_QX.Required.AllRenderers);
                foreach (var (_, row) in subview)
                {
                    // A colour that is seen from no side is missing here and counts as 0, which is
                    // reported as a fault.
                    int pixels = seen.GetValueOrDefault(row.color);
                    TapColor(row.color);
                    if (pixels < Sight.Fingertip || Names.primaryText.Text != row.name)
                        faults.Add($"{id} {row.name}: {pixels} pixels, answers '{Names.primaryText.Text}'");
                }
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Picking needs a window, so this looks at the meshes itself, from the 26 sides and corners of a cube.</summary>
    private static class Sight
    {
        /// <summary>The least that a landmark must cover of a picture that its structure just fills.</summary>
        public const int Fingertip = 12;

        /// <summary>
        /// Width and height of the square picture in pixels.
        /// </summary>
        private const int Size = 400;

        /// <summary>For each colour of the map, the most pixels that it covers from any one side.</summary>
        public static Dictionary<Color, int> Of(IEnumerable<Renderer> leaves)
        {
            // A flat list in which three corners in a row make a triangle. The substitute mesh is
            // preferred, as it is what the view shows. A corner's colour is read from the first
            // row of the map; unpainted parts become black and so can still hide a landmark behind
            // them.
            var corners = (from leaf in leaves
                           where leaf.Visible && leaf.Object.ActiveInHierarchy && leaf.Mesh != null
                           let mesh = leaf.Substitute ?? leaf.Mesh!
                           from index in mesh.Triangles.ToArray()
                           let vertex = mesh.Vertices[index]
                           select (Place: leaf.Object.ToWorldPoint(vertex.Position),
                               Color: leaf.ShowsMap ? leaf.Map![(int)(vertex.Uv.X * leaf.Map.Width), 0] : Color.Black)).ToArray();
            Bounds box = corners.Aggregate(Bounds.Empty, (sofar, corner) => sofar.Including(corner.Place));
            // The corner farthest from the centre lands half a picture away, so the structure fits
            // from any side. At a distance of 0.1 the scale is 2000, and 0.1 * 2000 = 200 pixels.
            // With no corners, Max throws.
            float scale = Size / (2 * corners.Max(corner => Vector3.Distance(corner.Place, box.Center)));
            // The digits of the number in base three, less one, give the direction: 0 is
            // (-1,-1,-1). Number 13 would be (0,0,0), which is no direction, and is left out.
            // Counts of one colour are not added up over the sides; the largest is kept.
            return Enumerable.Range(0, 27).Where(side => side != 13).AsParallel()
                .SelectMany(side => Draw(corners, box.Center, scale, new(side % 3 - 1, side / 3 % 3 - 1, side / 9 - 1)).CountBy(c => c))
                .GroupBy(count => count.Key, count => count.Value).ToDictionary(counts => counts.Key, counts => counts.Max());
        }

        private static IEnumerable<Color> Draw((Vector3 Place, Color Color)[] corners, Vector3 centre, float scale, Vector3 side)
        {
            // Moves the centre to the middle of the picture without perspective. The up vector is
            // oblique so that it is parallel to none of the 26 directions, which would leave the
            // view undefined. Depths lie around Size, between about 200 and 600, and larger ones
            // are nearer.
            Matrix4x4 view = Matrix4x4.CreateLookTo(centre, side, new(0.1f, 0.9f, 0.4f)) * Matrix4x4.CreateScale(scale)
                * Matrix4x4.CreateTranslation(new Vector3(Size / 2, Size / 2, Size));
            // Both start at zero, and as real depths are above zero, a depth of 0 marks a pixel
            // where nothing was drawn.
            var (depths, colors) = (new float[Size * Size], new Color[Size * Size]);
            for (int first = 0; first < corners.Length; first += 3)
            {
                Vector3 a = At(first), b = At(first + 1), c = At(first + 2);
                Vector3 low = Vector3.Min(a, Vector3.Min(b, c)), high = Vector3.Max(a, Vector3.Max(b, c));
                // Signed, so dividing by it makes the shares positive inside the triangle
                // whichever way round it is seen. A triangle seen edge on has area 0, and its
                // shares then fail the test below.
                float area = Span(a, b, c);
                // Pixels lie at whole numbers: a triangle from 3.2 to 5.1 covers 4 and 5. The
                // limits keep the index within the picture.
                for (int y = Math.Max(0, (int)MathF.Ceiling(low.Y)); y <= high.Y && y < Size; y++)
                {
                    for (int x = Math.Max(0, (int)MathF.Ceiling(low.X)); x <= high.X && x < Size; x++)
                    {
                        // The weight of each corner at this pixel; they add up to 1, and at corner
                        // a they are (1, 0, 0). The same weights give the depth between the
                        // corners.
                        Vector3 pixel = new(x, y, 0), shares = new Vector3(Span(b, c, pixel), Span(c, a, pixel), Span(a, b, pixel)) / area;
                        float depth = Vector3.Dot(shares, new(a.Z, b.Z, c.Z));
                        // Inside means that no share is negative, and the nearest triangle wins
                        // the pixel. The whole triangle takes the colour of its first corner.
                        if (shares is { X: >= 0, Y: >= 0, Z: >= 0 } && depth > depths[y * Size + x])
                            (depths[y * Size + x], colors[y * Size + x]) = (depth, corners[first].Color);
                    }
                }
            }
            // Leaves out the empty background, but keeps black where an unpainted surface was
            // drawn.
            return colors.Where((_, pixel) => depths[pixel] > 0);

            Vector3 At(int corner) => Vector3.Transform(corners[corner].Place, view);
        }

        /// <summary>
        /// Twice the signed area of the triangle as it lies in the picture; depth does not enter.
        /// For (0,0), (4,0) and (0,3) it is 12, and in the opposite order -12.
        /// </summary>
        private static float Span(Vector3 a, Vector3 b, Vector3 c) => Vector3.Cross(b - a, c - a).Z;
    }
}
