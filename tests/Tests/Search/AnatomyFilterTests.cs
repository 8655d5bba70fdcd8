/*
 * Checks how the system buttons of the search screen narrow its list of hits. The constructor
 * types "femoral" before each test, so there are hits to filter. The tests then click or press
 * buttons and read the outcome from SystemsListed, which gathers the systems of the hits now
 * listed, and from the state of single buttons.
 */
namespace Tests.Search;

public sealed class AnatomyFilterTests : SearchScreenTest
{
    public AnatomyFilterTests() => Type("femoral");

    private static string[] SystemsListed => [.. Panel.Hits.SelectMany(hit => hit.systems).Distinct().Order()];

    [Fact]
    public void ChosenSystemsNarrowTheListAndOutlastFilteringBeingOff()
    {
        string[] all = SystemsListed;
        // With filtering off this click only switches it on. The list stays whole, and veins is
        // not chosen until the loop clicks it again.
        Click("Systems/veins");
        Assert.True(Panel.filter.filteringOn);
        Assert.Equal(all, SystemsListed);
        Assert.IsType<FilterSystemButtonDisabledState>(Button("endocrine").CurrentState);

        // Arteries is clicked twice and ends up not chosen, and the disabled endocrine button
        // ignores its click, so veins and nervous remain.
        foreach (string system in new[] { "veins", "endocrine", "arteries", "nervous", "arteries" }) Click("Systems/" + system);
        Assert.Equal(["nervous", "veins"], SystemsListed);

        Click("Filter On");
        Assert.Equal(all, SystemsListed);
        Click("Filter On");
        Assert.Equal(["nervous", "veins"], SystemsListed);
        Assert.True(Button("veins").IsFullyOn());
    }

    [Fact]
    public void TypingOnAfterAClickForgetsTheChosenSystems()
    {
        Click("Filter On");
        Click("Systems/veins");
        Type(" ");
        Assert.False(Button("veins").IsFullyOn());

        Click("Systems/nervous");
        Assert.Equal(["nervous"], SystemsListed);
    }

    [Fact]
    public void APressThatEndsBesideTheButtonChangesNothing()
    {
        Click("Filter On");
        var veins = Button("veins");
        Vector2 on = veins.Rect.ScreenArea.Center, beside = Screen.Size / 2;
        Send(new MouseMoveEvent(on), new MouseButtonEvent(MouseButton.Left, true));
        // While the mouse button is held, the pressed look comes and goes with the pointer; the
        // last point lies beside, so the release chooses nothing.
        foreach (var point in new[] { beside, on, beside })
        {
            Send(new MouseMoveEvent(point));
            Assert.Equal(point == on, veins.CurrentState is FilterSystemButtonOffPressedState);
        }
        Release();
        Assert.Null(Panel.filter.GetActiveFilters());
    }

    [Fact]
    public void TheUrogenitalIconFollowsTheSex()
    {
        Gender.setGender(GenderController.Male);
        Assert.Same(Sprite.Load("universal_assets/sprites/systems/urogenital_male"), Button("urogenital").mainImage.Sprite);
    }

    private static FilterSystemButton Button(string system) => Panel.filter.filterButtons.Single(button => button.system == system);
}
