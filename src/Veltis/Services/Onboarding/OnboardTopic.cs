namespace Veltis.Services;

/// <summary>A slideshow as the list of topics knows it.</summary>
/// <param name="name">Its title in the help: a text id, or a text.</param>
/// <param name="file">The entry id that its files are named after.</param>
public sealed record TopicIndex(string id, string name, string file, bool hidden);

/// <param name="icon">A resource below the icons' folder; "" for none.</param>
/// <param name="ignoreColor">The icon is shown in its own colours.</param>
public sealed record OnboardBullet(string subtitle, string icon, string text, bool ignoreColor, bool onlyInEnglish);

/// <param name="continue_callback">What happens when the user moves past it; "" for nothing but that.</param>
public sealed record OnboardSlide(string id, string title, string continue_callback, List<OnboardBullet> bullets);

public sealed record OnboardTopic(string id, List<OnboardSlide> slides);
