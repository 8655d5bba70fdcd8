/*
 * Lists the help topics with their unread badges and leads to the support pages and the credits.
 * Signals from the selection, the favorites and the content modes reach ReactiveAddNotification,
 * which shows a badge unless the topic has been read. Each change of a badge raises
 * onHelpNotificationUpdate, from which the bubbles on the help buttons take their count. The topic
 * rows are built on first need, by a badge or by showing the topics page, and the badges live in
 * those rows. Opening a topic stores it as read and clears its badge.
 */
namespace Veltis.Services;

/// <summary>
/// The help: its topics, the ways to the support site, and the credits. A topic that the user has met but not read has a badge.
/// </summary>
public sealed class OnboardingHelpMenu : SlidingCard<OnboardingHelpMenu>
{
    public const string Path = "universal_assets/prefabs/CanvasPrefabs/Shared/Help Menu";

    /// <summary>
    /// UnreadKey and a topic's id form the preference key: 1 or no entry means unread, 0 means
    /// read.
    /// </summary>
    private const string HitCategory = "Help Center", UnreadKey = "_firstTime_";
    private const float DotSize = 20;

    private static readonly Dictionary<string, string> TopicIcons = new()
    {
        ["ob_contentbox"] = "menu_body",
        ["ob_actions"] = TileBadge.Action.Icon,
        ["ob_xsections"] = TileBadge.Slice.Icon,
        ["ob_quizzes"] = TileBadge.Quiz.Icon,
        ["ob_favorites"] = "bookmark",
    };

    private readonly UiRect topicsGroup, acknowledgementsArea;
    /// <summary>
    /// Maps a topic's id to the dot in its row. The dot's active state is the only record of a
    /// badge, so badges are not kept between runs; only having read a topic is.
    /// </summary>
    private readonly Dictionary<string, SceneObject> topicDots = [];
    private bool isPopulated;

    private OnboardingHelpMenu(UiRect root) : base(root)
    {
        topicsGroup = AddPage("Topics");
        acknowledgementsArea = AddPage("Acknowledgements").Column(Space.L, Space.M);
        static string Text(string id) => LocalizationManager.Text(id);
        acknowledgementsArea.AddComposedText("Program", TextStyle.Strong,
            () => $"{Text("veltis_title_2020")}\n{Text("version")} {AssetStoreAnalytics.appVersion}\n{Text("copyright")}");
        acknowledgementsArea.AddComposedText("Credits", TextStyle.Body with { Size = 26 },
            () => $"{Text("acknowledgements_text")}\n\n{Text("library_credits")}").Label.Aligned(TextAnchor.UpperLeft);
    }

    /// <summary>Raised after every change of a badge.</summary>
    public Signal onHelpNotificationUpdate { get; } = new();

    protected override string BackButtonID => "help_menu";
    protected override string ScreenName => "Help";

    public static void UI_GettingStartedLinkClicked() => OpenSupportPage("Getting started", "/hc/articles/360038658233");

    public static void UI_SupportTopicClicked() => OpenSupportPage("Support Forum", "/hc/categories/360002305293-Veltis#id360005997733");

    public static void UI_ContactUsClicked() => OpenSupportPage("Contact us", "/hc/requests/new");

    public void HelpButton()
    {
        Open();
        ReportOpening("Help Center", "Help");
    }

    public override void DoneButton() => LeaveAcknowledgementsMode();

    public void EnterAcknowledgementsMode()
    {
        PemrodAnalyticsWrapper.doEventHit(HitCategory, "Acknowledgements");
        ShowPage(acknowledgementsArea, "acknowledgements", "acknowledgements_page");
    }

    public void LeaveAcknowledgementsMode()
    {
        // The rows must exist before the page is shown, as the constructor leaves it empty.
        PopulateHelpTopics();
        ShowPage(topicsGroup, "help");
    }

    /// <summary>The user has met what a topic is about.</summary>
    public void ReactiveAddNotification(string id)
    {
        if (Arrival.AsUser && Preferences.GetInt(UnreadKey + id, 1) == 1) AddNotification(id);
    }

    /// <summary>
    /// Does not look at the stored read mark, unlike ReactiveAddNotification, so it can mark a
    /// topic that was already read.
    /// </summary>
    public void AddNotification(string id) => ShowBadge(id, true);

    public void RemoveNotification(string id) => ShowBadge(id, false);

    public bool HasNotification(string id) => topicDots.GetValueOrDefault(id)?.ActiveSelf ?? false;

    public int GetTotalNotifications() => topicDots.Keys.Count(HasNotification);

    protected override void Wake()
    {
        base.Wake();
        var tool = new BarTool("help", "help", HelpButton);
        HelpNotificationBubble.AddTo(MainMenuScreen.Required.bottomBar.Add(MenuBarSlot.Help, tool), this);
        if (BottomBarIPhone.instance is { } bar) HelpNotificationBubble.AddTo(bar.Add(BarState.More, 1, tool), this);

        SelectionFunctions.Required.selectionChanged.Add(this, () =>
        {
            // The signal also comes when the selection is emptied, which teaches the user nothing
            // about the info box.
            if (SelectionFunctions.Required.LastSelectedObject != null) ReactiveAddNotification("ob_contentbox");
        });
        FavoritesManager.Required.Saved.Add(this, _ => ReactiveAddNotification("ob_favorites"));
        ContentModes.Changed.Add(this, () =>
        {
            // Goes through all active modes at each change, not just the new one. Repeats do no
            // harm: ShowBadge ignores a badge that is already shown. Modes without a topic drop
            // out as null.
            foreach (string topic in ContentModes.Active.Select(mode => mode.HelpTopic).OfType<string>()) ReactiveAddNotification(topic);
        });
    }

    [Template(Path), CanvasPart(Order = MainMenuScreen.Order + 11)]
    private static SceneObject Build()
    {
        var root = new SceneObject("Help Menu").AsUi().Stretch().Hidden();
        return root.Object.Add(new OnboardingHelpMenu(root)).Object;
    }

    private static void OpenSupportPage(string action, string path)
    {
        PemrodAnalyticsWrapper.doEventHit(HitCategory, action);
        OutsideLinks.OpenSupportPage(path);
    }

    /// <summary>Only listed topics have a badge: nobody could clear any other.</summary>
    private void ShowBadge(string id, bool shown)
    {
        // A badge may be due before the help was ever opened. Without the rows there would be no
        // dot, and the notification would be lost.
        PopulateHelpTopics();
        // Raising only on a real change keeps the bubbles from pulsing for nothing.
        if (!topicDots.TryGetValue(id, out var dot) || dot.ActiveSelf == shown) return;
        dot.SetActive(shown);
        onHelpNotificationUpdate.Raise();
    }

    private void PopulateHelpTopics()
    {
        // A second run would add all the rows again and replace the dots in topicDots with hidden
        // ones.
        if (isPopulated) return;
        isPopulated = true;
        foreach (var topic in OnboardingManager.Required.topicFileList.Where(topic =>
            !topic.hidden && topic.name != "")) createTopicButton(topic);
        topicsGroup.AddChild("Bar").Column(0, (Space.M, Space.S)).AddDivider();
        if (OutsideLinks.HasSupportSite)
        {
            topicsGroup.AddRowButton("getting_started", UI_GettingStartedLinkClicked, "link");
            topicsGroup.AddRowButton("support", UI_SupportTopicClicked, "link");
            topicsGroup.AddRowButton("contact", UI_ContactUsClicked, "mail");
        }
        topicsGroup.AddRowButton("acknowledgements", EnterAcknowledgementsMode, "info")
            .AddIcon("chevron_right", "ink_soft", Metrics.SmallIcon);
    }

    private void createTopicButton(TopicIndex topic)
    {
        // A title that is no text id is shown as it stands, unless it is the wording of one.
        var texts = LocalizationManager.Required.uiTextHash;
        // Three cases: the title is a text id and is used as such, it is the wording of a text and
        // gives that text's id, or it is neither and gives null.
        string? textID = texts.Find(topic.name) != null ? topic.name : texts.IdOf(topic.name);
        var row = topicsGroup.AddRowButton(textID ?? "help", () => OpenTopic(topic.id), TopicIcons.GetValueOrDefault(topic.id, "help"));
        if (textID == null) row.text!.Get<UITextCS>()!.Set(text => text.changeText = false).SetText(topic.name);
        row.AtLeast(height: Metrics.Touch + Space.S);
        topicDots[topic.id] = row.AddFill("Notification", "accent_fill").Sized(DotSize).Rounded(Corners.Full).Passive().Hidden().Object;
        row.AddIcon("chevron_right", "ink_soft", Metrics.SmallIcon);
    }

    private void OpenTopic(string id)
    {
        OnboardingManager.Required.activateOnboardingForTopic(id, skippable: true);
        // Hiding the dot alone would not last: the next signal for this topic would bring the
        // badge back.
        Preferences.SetInt(UnreadKey + id, 0);
        RemoveNotification(id);
        Close();
        PemrodAnalyticsWrapper.doEventHit(HitCategory, id);
    }
}

/// <summary>The count of the help's badges, on the icon of a help button.</summary>
public sealed class HelpNotificationBubble : UiComponent
{
    private const float Size = 30, Swollen = 42, GrowSeconds = 0.25f, PulseSeconds = 0.1f;

    private readonly Tween swell;

    /// <summary>
    /// The tween works in sizes and the setter turns them into a scale: Swollen gives 42 / 30 =
    /// 1.4, Size gives 1.
    /// </summary>
    public HelpNotificationBubble() => swell = new(this, () => Rect.LocalScale.X * Size, size => Rect.LocalScale = new(size / Size));

    public required Label bubbleText { get; init; }

    public static void AddTo(AnimatedButton button, OnboardingHelpMenu help)
    {
        var disc = button.image!.AddFill("Bubble", "accent_fill").Sized(Size).Rounded(Corners.Full).Passive().Hidden()
            .At(Align.TopLeft, -4, 0).Pivoted(Align.Center);
        var text = disc.AddWords("Count", new(20, FontWeight.SemiBold, "on_fill")).Centered().Stretch();
        var bubble = disc.Object.Add(new HelpNotificationBubble { bubbleText = text });
        // The bubble starts hidden and first shows a count when a badge changes after this point.
        help.onHelpNotificationUpdate.Add(bubble, () => bubble.UpdateText(help.GetTotalNotifications()));
    }

    private void UpdateText(int count)
    {
        // Must be read before SetActive changes it. From no badge to one, the bubble grows from 0
        // to 42 in 0.25 s and settles at 30 in 0.1 s; from one to two it only pulses, 0.1 s each
        // way.
        bool grows = !Object.ActiveSelf;
        bubbleText.Text = $"{count}";
        Object.SetActive(count > 0);
        if (grows) swell.Jump(0);
        swell.To(Swollen, grows ? GrowSeconds : PulseSeconds, () => swell.To(Size, PulseSeconds));
    }
}
