namespace Veltis.Core;

/// <summary>One report that waits in the <see cref="AnalyticsHitQueue"/>.</summary>
public interface IAnalyticsHit
{
    void send();

    /// <summary>For logs.</summary>
    string toString();
}

/// <summary>Something that the user did. An empty label and a negative value are not sent.</summary>
public sealed record EventHit(string category, string action, string label = "", int value = EventHit.NoValue) : IAnalyticsHit
{
    public const int NoValue = -1;

    public void send() => AssetStoreAnalytics.sendSystemInfoEvent(category, action, label == "" ? null : label, value);

    public string toString() => $"Event hit: category=\"{category}\" action=\"{action}\""
        + (label == "" ? "" : $" label=\"{label}\"" + (value < 0 ? "" : $" value={value}"));
}

public sealed record AppViewHit(string screen) : IAnalyticsHit
{
    public void send() => AssetStoreAnalytics.changeScreen(screen);

    public string toString() => $"App view hit: screen=\"{screen}\"";
}

public sealed record ExceptionHit(string description, bool isFatal) : IAnalyticsHit
{
    /// <summary>Faults are never reported to the service.</summary>
    public void send()
    {
    }

    public string toString() => $"Exception hit: description=\"{description}\" Fatal? {(isFatal ? "Yes" : "No")}";
}

/// <summary>How every feature reports what the user does.</summary>
public static class PemrodAnalyticsWrapper
{
    public static void doEventHit(string categoryStr, string actionStr, string? labelStr = null) =>
        new EventHit(categoryStr, actionStr, labelStr ?? "").send();

    /// <summary>The label of a switch.</summary>
    public static string OnOrOff(bool on) => on ? "On" : "Off";
}
