namespace Veltis.Media;

public enum HealthDataType { None, HeartRate, RestingHeartRate, WorkoutHeartRate }

/// <summary>The names that the kinds of heart rate have in files.</summary>
public static class HealthDataTypes
{
    private static readonly string[] Identifiers = ["none", "heart_rate", "resting_heart_rate", "workout_heart_rate"];

    public static HealthDataType GetIdentifier(string? identifier) => (HealthDataType)Math.Max(0, Array.IndexOf(Identifiers, identifier));

    public static string GetIdentifier(HealthDataType type) => Identifiers.ElementAtOrDefault((int)type) ?? Identifiers[0];
}

/// <summary>One reading of the user's heart rate. It is for this machine only: keep it out of the log and the usage statistics.</summary>
public sealed class HealthDataResults()
{
    public bool success;

    /// <summary>In seconds since 1970 on the local clock; 0 when it is not known.</summary>
    public long date;

    /// <summary>Of a workout: the mean, the lowest and the highest rate.</summary>
    public int heartRate, heartRateMin, heartRateMax;

    public string errorMessageID = "generic_health_data_error_message";
    public HealthDataType dataType;

    /// <summary>What cannot be read is left at its default.</summary>
    public HealthDataResults(string text) : this()
    {
        var json = Json.Parse(text) ?? Json.None;
        (success, date) = (json["success"].Bool, (long)json["date"].Double);
        (heartRate, heartRateMin, heartRateMax) = (json["heartRate"].Int, json["heartRateMin"].Int, json["heartRateMax"].Int);
        errorMessageID = json["errorMessageID"].TextOrNull ?? errorMessageID;
        dataType = HealthDataTypes.GetIdentifier(json["dataType"].Text);
    }

    public bool HasRange => heartRateMin != 0 && heartRateMax != 0;

    public string ToJSON() => Json.Object(
        ("success", success), ("date", (double)date), ("heartRate", heartRate), ("heartRateMin", heartRateMin),
            ("heartRateMax", heartRateMax),
        ("errorMessageID", errorMessageID), ("dataType", HealthDataTypes.GetIdentifier(dataType))).ToString();

    public override string ToString() => $"Health Data Type : {dataType}\nSuccess : {success}\nHeart Rate : {heartRate}\nDate : {date}"
        + (string.IsNullOrEmpty(errorMessageID) ? "" : $"\nError Message ID : {errorMessageID}");
}
