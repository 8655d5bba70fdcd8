/*
 * Checks which visibility buttons the info box offers for different kinds of content, and that the
 * reset key acts like its button. The cases run one after another in the same session, so buttons
 * left over from the content before would show up as a difference.
 */
using Tests.Startup;

namespace Tests.Infobox;

public sealed class ButtonsByModeTests : UserSessionTest
{
    [Fact]
    public void EachKindOfContentOffersItsOwnButtonsAndExitOnlyWhereThereIsAWayBack()
    {
        Restart();
        (Action Open, string Buttons)[] cases =
        [
            (() => Tours.OpenTour("tour_heart_in_the_chest"), "Fade Hide"),
            (() => Tours.OpenTour("tour_atherosclerosis", 2), "Fade"),
            (() => VeltisCrossSectionManager.Required.OpenSlice("xs_neck"), "Fade"),
            (() => QueryParameters.CalledID("action_jaw_closing"), "Fade"),
            (() => LandmarkManager.Required.Launch("000923", 2), ""),
            (() => guiMenu.Required.OpenQuickview("view_spleen"), "Fade Hide Select others"),
            (() => MuscleDetailsManager.EnterMuscleView("details", "400863", false, false), "Fade Select others Exit"),
        ];
        foreach (var (open, buttons) in cases)
        {
            open();
            Rest();
            var scene = ExtraScenes.Required.Root ?? Main_QX.Required.FullBody;
            // Visible leaves sort first, since true comes before false in descending order; if
            // none is visible, a hidden one is selected instead.
            var leaves = scene.GetAllInChildren<Renderer>().Select(leaf => leaf.Object).Where(TimelineLinkFunctions.IsStructure);
            Selecting.selectObjectByID(UtilityFunctions.getID(leaves.OrderByDescending(Looks.IsVisible).First()));
            Rest();
            Assert.Equal(buttons, VisibilityButtonsTests.Offered);
        }
    }

    [Fact]
    public void TheResetKeyDoesAllThatTheButtonDoes()
    {
        Restart();
        Tours.OpenTour("tour_heartbeat", 1);
        Rest();
        bool wasTold = false;
        // The key has to raise the same event that the button's refresh raises, so whatever
        // listens to it is reached both ways.
        guiMenu.Required.refreshing.Once(() => wasTold = true);
        Press(Key.R);
        Frames(2);
        Assert.True(wasTold);
    }
}
