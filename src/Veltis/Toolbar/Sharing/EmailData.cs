using System.Net;
using MimeKit;

namespace Veltis.Toolbar;

/// <summary>A message about what is on screen.</summary>
/// <param name="body">HTML.</param>
public sealed record EmailData(string subject, string body)
{
    /// <summary>The environment variable that holds the address of the site which passes links on to the program.</summary>
    public const string ShareSiteSetting = "VELTIS_SHARE_SITE";

    public const string screenshotName = "qx_screenshot.jpg", screenshotType = "image/jpeg", DraftName = "Veltis.eml";

    /// <summary>Leads through the share site where one is set, since many mail programs open only web addresses.</summary>
    public static string Anchor(string link)
    {
        string address = link;
        if (Environment.GetEnvironmentVariable(ShareSiteSetting) is { Length: > 0 } site
            && link.Split("://", 2) is [var scheme, var payload])
            address = $"{site.TrimEnd('/')}/share/?p={Uri.EscapeDataString(scheme)}&t={Uri.EscapeDataString(payload)}";
        address = WebUtility.HtmlEncode(address);
        return $"<a href='{address}'>{address}</a><br/><br/>";
    }

    /// <summary>For the log.</summary>
    public string Describe(string folder) => $"Subject:\n{subject}\n\nBody:\n{body}\n\nScreenshot type:\n{screenshotType}\n\n"
        + $"Screenshot path:\n{Path.Combine(folder, screenshotName)}\n\nScreenshot name:\n{screenshotName}";

    /// <summary>Writes the picture, and beside it an unsent message that carries it. Answers with the message's path.</summary>
    public string WriteDraft(string folder, Picture screenshot)
    {
        byte[] jpeg = screenshot.EncodeJpeg();
        SafeFile.Write(Path.Combine(folder, screenshotName), jpeg);

        var content = new BodyBuilder { HtmlBody = body };
        content.Attachments.Add(screenshotName, jpeg, ContentType.Parse(screenshotType));
        using var message = new MimeMessage { Subject = subject, Body = content.ToMessageBody() };
        // It would name this machine, and a mail program gives its own when it sends.
        message.Headers.Remove(HeaderId.MessageId);
        message.Headers.Add("X-Unsent", "1");
        message.Prepare(EncodingConstraint.SevenBit);

        using var bytes = new MemoryStream();
        message.WriteTo(bytes);
        string path = Path.Combine(folder, DraftName);
        SafeFile.Write(path, bytes.ToArray());
        return path;
    }
}
