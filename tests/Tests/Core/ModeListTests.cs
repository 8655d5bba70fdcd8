namespace Tests.Core;

public sealed class ModeListTests : WorldTest
{
    private readonly Component owner;

    public ModeListTests() => owner = new SceneObject("Owner").Add<FrameRateCapper>();

    [Fact]
    public void OnlyOpenModesAreClosedAndTheExceptedOneStays()
    {
        var open = new HashSet<ContentMode> { ContentMode.Quiz, ContentMode.Lab };
        var closed = new List<ContentMode>();
        foreach (var mode in new[] { ContentMode.Quiz, ContentMode.Lab, ContentMode.Dental })
            ContentModes.Register(mode, owner, () => open.Contains(mode), () => closed.Add(mode));

        ContentModes.ExitAll(except: ContentMode.Lab);

        Assert.Equal([ContentMode.Quiz], closed);
    }

    [Fact]
    public void WhatIsRegisteredEndsWithItsOwner()
    {
        ContentModes.Register(ContentMode.Annotation, owner, () => true, () => { });
        InputBlocks.Register(InputBlock.Slideshow, owner, () => true);
        Assert.True(Main_QX.IsAnnotating());
        Assert.False(Main_QX.SafeToHandleInput());

        owner.RemoveNow();

        Assert.False(Main_QX.IsAnnotating());
        Assert.False(InputBlocks.AnyHolds());
    }
}
