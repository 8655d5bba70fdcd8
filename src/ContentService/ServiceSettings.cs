namespace ContentService;

/// <summary>Where a content service is and how to get in. Not a record, whose text would show the tokens.</summary>
public sealed class ServiceSettings
{
    public const string DeliveryVariable = "VELTIS_CONTENT_DELIVERY_URL", ManagementVariable = "VELTIS_CONTENT_MANAGEMENT_URL";
    public const string DeliveryTokenVariable = "VELTIS_CONTENT_DELIVERY_TOKEN";
    public const string ManagementTokenVariable = "VELTIS_CONTENT_MANAGEMENT_TOKEN";
    public const string SpaceVariable = "VELTIS_CONTENT_SPACE";

    /// <summary>Ends in "/".</summary>
    public required string DeliveryAddress { get; init; }

    public required string SpaceID { get; init; }
    public required string DeliveryToken { get; init; }

    /// <summary>Ends in "/". Like its token, empty for those who only download.</summary>
    public string ManagementAddress { get; init; } = "";

    public string ManagementToken { get; init; } = "";

    /// <summary>Null when no service is set.</summary>
    /// <exception cref="FormatException">It is set in part or wrongly, which must not pass for "use the local one".</exception>
    public static ServiceSettings? Read(Func<string, string?> environment)
    {
        string Value(string variable) => environment(variable)?.Trim() ?? "";
        string Required(string variable) =>
            Value(variable) is { Length: > 0 } value ? value : throw new FormatException($"{variable} is not set.");

        bool manages = Value(ManagementVariable) + Value(ManagementTokenVariable) != "";
        if (!manages && Value(DeliveryVariable) + Value(SpaceVariable) + Value(DeliveryTokenVariable) == "")
            return null;
        return new ServiceSettings
        {
            DeliveryAddress = Address(DeliveryVariable, Required(DeliveryVariable)),
            SpaceID = Required(SpaceVariable),
            DeliveryToken = Required(DeliveryTokenVariable),
            ManagementAddress = manages ? Address(ManagementVariable, Required(ManagementVariable)) : "",
            ManagementToken = manages ? Required(ManagementTokenVariable) : "",
        };
    }

    public string WithoutTokens(string text) => new[] { DeliveryToken, ManagementToken }
        .Where(token => token != "")
        .SelectMany(token => new[] { token, Uri.EscapeDataString(token) })
        .Aggregate(text, (sofar, token) => sofar.Replace(token, "[token]"));

    // Tokens travel in the address, so they leave this machine only encrypted.
    private static string Address(string variable, string value) =>
        Uri.TryCreate(value, UriKind.Absolute, out Uri? address)
            && (address.Scheme == "https" || address is { Scheme: "http", IsLoopback: true })
            ? value.TrimEnd('/') + "/"
            : throw new FormatException($"{variable} must be an https address.");
}
