/*
 * Speaks the English names of structures and landmarks into WAV files, one for each clip name, or
 * only reports that it cannot when no speaker is found.
 */
namespace Authoring.Records;

/// <summary>Ships a sound for every distinct English name.</summary>
public sealed class PronunciationsStep : IBuildStep
{
    public IEnumerable<string> Inputs => [.. Structures.Inputs, .. StructureNames.Inputs, "body/pronunciations.tsv", LandmarkPlans.Folder];

    public string Circumstances => Speaker.Find() ?? "";

    public void Run(BuildContext build)
    {
        if (Speaker.Find() is not { } program)
        {
            build.Say("espeak-ng is not installed, so the names of the structures will not be spoken.");
            return;
        }
        var structures = new Structures(build);
        var names = new StructureNames(build, structures);
        var cache = build.Cache("speech", typeof(Speaker));
        // Respelt looks words up in lower case, so a word with a capital in this table would never
        // match; a word listed twice makes ToDictionary throw.
        var phonemes = structures.Body.Rows("pronunciations").ToDictionary(row => row["word"], row => row["phonemes"]);
        var landmarks = new LandmarkPlans(build, structures).All.SelectMany(plan => plan.Landmarks);
        // "Femur, L" and "Femur, R" both become the clip "femur". Keeping one of them saves work
        // and stops two parallel tasks from writing the same file.
        SpokenName[] spoken =
        [
            .. structures.Parts.Select(part => names.Of(part, Language.English).Text)
                .Concat(landmarks.Select(landmark => landmark.Name(Language.English))).Select(SpokenName.Of).DistinctBy(name => name.Clip),
        ];
        build.InParallel("Speaking", spoken, name =>
        {
            string text = name.Respelt(phonemes);
            build.Write($"Contentful/pronunciations/{name.Clip}.wav", Speaker.Say(program, text, cache));
        });
        cache.Sweep();
    }
}
