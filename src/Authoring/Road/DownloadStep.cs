using ContentService.Local;

namespace Authoring.Road;

/// <summary>
/// Ships what one download writes, with the local service answering from the entries of some content types. The first type is the
/// one that the download starts from: without an entry of it there is nothing to ship.
/// </summary>
public sealed class DownloadStep(string name, Func<ContentfulDownloader, Task<bool>> download, params string[] contentTypes) : IBuildStep
{
    private const string Unresolved = "Could not resolve contentType";

    public string Name => name;

    public IEnumerable<string> Inputs => [];

    public string Circumstances => EntryStep.Libraries;

    /// <summary>The download whose files this one reads.</summary>
    public DownloadStep? After { get; init; }

    /// <summary>
    /// Of a download that also takes every type that none of these names, so that a new kind of content is in the units without more ado.
    /// </summary>
    public IReadOnlyList<DownloadStep> Others { get; init; } = [];

    public bool Needs(IBuildStep other) => other is EntryStep || other == After;

    public bool Uses(string result) =>
        result.StartsWith("resources/Contentful/structures/", StringComparison.Ordinal)
            || contentTypes.Any(type => EntryStep.Holds(result, type))
            || Others.Count > 0 && EntryStep.IsEntry(result) && !Others.Any(other => other.Uses(result));

    public void Run(BuildContext build)
    {
        if (build.HandedOn($"{EntryStep.Folder}/{contentTypes[0]}").Length == 0)
            return;

        var files = new HeldFiles(build);
        var faults = new List<string>();
        using var connection = ServiceConnection.To(EntryStep.Received(build));
        var downloader = new ContentfulDownloader(connection)
        {
            appName = Entries.AppName,
            DataFolder = files,
            Logger = line =>
            {
                // A download passes over a link that leads nowhere; in our own content that is a fault.
                if (line.Level != LogLevel.Message || line.Text.StartsWith(Unresolved, StringComparison.Ordinal))
                    faults.Add(line.Text);
            },
        };
        if (!Task.Run(() => download(downloader)).GetAwaiter().GetResult() || faults.Count > 0)
            throw new FormatException($"{name}: {faults.FirstOrDefault("failed")}");
        files.Ship();
    }

    /// <summary>Nothing ships until the whole download has gone well.</summary>
    private sealed class HeldFiles(BuildContext build) : ContentFolder(Root)
    {
        private const string Root = "Contentful";

        private readonly Dictionary<string, byte[]> held = [];

        public void Ship()
        {
            foreach ((string path, byte[] bytes) in held)
                build.Write($"{Root}/{path}", bytes);
        }

        protected override byte[] ReadChecked(string path) => build.ReadShipped($"{Root}/{path}");

        protected override void WriteChecked(string path, byte[] bytes) => held[path] = bytes;
    }
}

/// <summary>Every download, with the content types that it reads.</summary>
public sealed class DownloadSteps : IStepFamily
{
    private static readonly string[] Spoken = ["latinName", "pronunciationFile"];
    private static readonly string[] Buckets = ["contentBucket", "uiText", Entry.AssetType];
    private static readonly string[] Tours = ["modelTour", "modelTourStop", "beatingHeartTourStop"];
    private static readonly string[] Quizzes = ["quiz", "multipleChoiceQuizQuestion"];

    /// <summary>What the units list and another download reads too.</summary>
    private static readonly string[] OtherUnitContent = ["animation", "muscleAction", "quickview", "quarrowSelectionQuiz", "crossSection"];

    public IEnumerable<IBuildStep> Steps(string contentFolder)
    {
        var structures = new DownloadStep("StructureFiles", tool => tool.DownloadAllStructures(),
            ["appFbxList", "fbxStructureList", "structure", .. Spoken]);
        DownloadStep Linked(string name, Func<ContentfulDownloader, Task<bool>> download, params string[] types) =>
            new(name, download, types) { After = structures };

        DownloadStep[] steps =
        [
            structures,
            Linked("DefinitionFiles", tool => tool.DownloadAllDefinitions(), "definition"),
            Linked("DiseaseFiles", tool => tool.DownloadAllNIHDiseases(), "nihDisease"),
            Linked("MuscleDetailFiles", tool => tool.DownloadAllMuscleDetails(), "muscleDetailsView"),
            Linked("BonyLandmarkFiles", tool => tool.DownloadAllBonyLandmarkViews(), ["bonyLandmarkView", "bonyLandmark", .. Spoken]),
            Linked("DentalLandmarkFiles", tool => tool.DownloadAllDentalLandmarkViews(),
                ["dentalLandmarkView", "dentalLandmark", "definition", .. Spoken]),
            Linked("GenericLandmarkFiles", tool => tool.DownloadAllGenericLandmarkViews(),
                ["genericLandmarkView", "genericLandmark", "definition", Entry.AssetType, ContentSpace.MediaFolder, .. Spoken]),
            new("UiTextFiles", tool => tool.DownloadUITextList(), "uiTextList", "uiText"),
            new("UnitQuizFiles", tool => tool.DownloadAllQuizzes(true, false), [.. Buckets, .. Quizzes]),
            new("SampleTourFiles", tool => tool.DownloadSampleTours(false), [.. Buckets, .. Tours]),
            new("ViewFiles", tool => tool.DownloadAllQuickviewLists(), "quickviewList", "quickview", "uiText"),
            new("StructureQuizFiles", tool => tool.DownloadAllQuizLists(),
                "quarrowSelectionQuizList", "quarrowSelectionQuiz", "quarrowSelectionQuizQuestion", "uiText"),
            new("MuscleActionFiles", tool => tool.DownloadAllMuscleActionsLists(), "muscleActionList", "muscleAction"),
            new("CrossSectionFiles", tool => tool.DownloadCrossSectionList(), "crossSectionList", "crossSection", "crossSectionSlice"),
            new("AnimationPackFiles", tool => tool.DownloadAnimationPackList(), "animationPackList", "animationPack", "animation"),
            new("OnboardingFiles", tool => tool.DownloadOnboardingList(),
                "onboardingList", "onboardingSlideshow", "onboardingSlide", "onboardingBullet", "uiText", Entry.AssetType),
            new("PromotedAppFiles", tool => tool.DownloadPromotedAppList(), "promotedAppList", "promotedApp", Entry.AssetType),
        ];
        var units = new DownloadStep(
            "UnitFiles", tool => tool.DownloadAllUnits(true, false), [.. Buckets, .. Tours, .. Quizzes, .. OtherUnitContent])
        { Others = steps };
        return [.. steps, units];
    }
}
