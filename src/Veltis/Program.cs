namespace Veltis;

public static class Program
{
    public const string Name = "Veltis";
    private const int IconPixels = 128;

    /// <summary>Registers the program's scenes and templates and asks for the first scene.</summary>
    /// <param name="asUser">False passes all that greets a user, the menu too, and begins on the skeleton.</param>
    public static void Boot(bool asUser = false)
    {
        Arrival.AsUser = asUser;
        Templates.RegisterAll(typeof(Program).Assembly);
        Scenes.Load(0);
    }

    private static int Main(string[] arguments) =>
        arguments is [Photographer.Option, string orders, string resources]
            ? Photographer.Run(orders, resources)
            : Launcher.Run(Name, arguments, Open, HandsOver);

    /// <summary>A link goes to the program that already runs on the same data folder, if there is one.</summary>
    private static bool HandsOver(StartOptions options) =>
        AndroidShareLinkHandler.LinkAmong(options) is { } link && LinkInbox.HandOver(Session.UserFolderFor(Name, options), link);

    private static void Open(Session session)
    {
        if (Sprite.Load(Constants.EmblemPath) is { } icon) session.SetIcon(icon.ToPicture(IconPixels, IconPixels));
        AndroidShareLinkHandler.Inbox = new(Host.UserFolder);
        if (AndroidShareLinkHandler.Inbox.IsAlone) Preferences.ClearUp();
        Boot(asUser: true);
    }
}
