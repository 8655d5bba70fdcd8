using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;

namespace Authoring;

/// <summary>Runs the steps that are out of date. A step's stamp holds the fingerprint of its inputs and the files it made.</summary>
public sealed class ContentBuild(string contentFolder, string buildFolder)
{
    private string OutputFolder => Path.Combine(buildFolder, "resources");

    /// <summary>False when the step was up to date.</summary>
    public bool Run(IBuildStep step)
    {
        string name = step.Name;
        string stampPath = Path.Combine(buildFolder, "stamps", name);
        string[] stamp = File.Exists(stampPath) ? File.ReadAllLines(stampPath) : [""];
        var context = new BuildContext(contentFolder, OutputFolder, Path.Combine(buildFolder, "cache"));
        string fingerprint = Fingerprint(step, context);
        if (stamp[0] == fingerprint && stamp.Skip(1).All(file => File.Exists(Path.Combine(OutputFolder, file)))) return false;

        // A step that is broken off must run again, even if its inputs are put back as they were.
        SafeFile.Write(stampPath, string.Join('\n', stamp.Skip(1).Prepend("unfinished")));
        var watch = Stopwatch.StartNew();
        step.Run(context);
        foreach (string stale in stamp.Skip(1).Except(context.Written).Select(file => Path.Combine(OutputFolder, file)).Where(File.Exists))
            File.Delete(stale);
        SafeFile.Write(stampPath, string.Join('\n', context.Written.Prepend(fingerprint)));
        if (watch.Elapsed.TotalSeconds >= 1) context.Say($"{name}: {watch.Elapsed.TotalSeconds:0.0} s");
        return true;
    }

    private static string Fingerprint(IBuildStep step, BuildContext context)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(step.GetType().Module.ModuleVersionId.ToByteArray());
        hash.AppendData(Encoding.UTF8.GetBytes(step.Circumstances));
        foreach (string file in step.Inputs.SelectMany(input => context.Files(input)))
        {
            hash.AppendData(Encoding.UTF8.GetBytes(file));
            hash.AppendData(File.ReadAllBytes(file));
        }
        return Convert.ToHexString(hash.GetHashAndReset());
    }
}
