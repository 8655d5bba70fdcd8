/*
 * Changes the card of an open prompt: removing its last element takes the input field and its text
 * but leaves the question, and a reset leaves the title, ready for new buttons.
 */
namespace Tests.Ui;

public sealed class PopupCardTests : PopupTest
{
    [Fact]
    public void ACardCanBeEmptiedAndFilledAnew()
    {
        DialogManager.PromptDialogWithText("Title", "Question", "typed", "", null);
        Settle();
        var window = (PopupWindow)Modals.Front!;
        Assert.Equal("typed", window.Typed);

        window.Card.RemoveLastElement();
        Frames();
        Assert.Equal(("", true), (window.Typed, UiFinder.Find("Question") != null));

        window.Card.ResetPopupWindow();
        window.Card.AddBottomBarButton("yes", true, () => window.Close());
        Frames();
        Assert.Equal(["Title", "Yes"], UiFinder.VisibleTexts().Order());
    }
}
