namespace Drive;

/// <summary>The user folder of a driven run: the one that was named, else one that lasts only for the run.</summary>
internal sealed class DataFolder : IDisposable
{
    private readonly bool temporary;

    public DataFolder(DriveOptions options)
    {
        temporary = options.Start.DataFolder == null;
        Path = options.Start.DataFolder ?? Directory.CreateTempSubdirectory("veltis-drive").FullName;
        if (!options.Fresh || !Directory.Exists(Path) || !Directory.EnumerateFileSystemEntries(Path).Any()) return;
        if (!File.Exists(System.IO.Path.Combine(Path, Session.PreferencesFile)))
            throw new FormatException($"{Path} is not emptied: it does not look like a data folder of this program.");
        Directory.Delete(Path, recursive: true);
    }

    public string Path { get; }

    public void Dispose()
    {
        if (temporary) Directory.Delete(Path, recursive: true);
    }
}
