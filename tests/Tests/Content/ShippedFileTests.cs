/*
 * Loads the shipped content through the program's own loaders and looks for gaps in it. One test
 * runs once per language and follows links from structures to definitions and diseases, then goes
 * through the units; the others cover close-ups, models and the single files. Three of the tests
 * end by requiring that Complaints is empty, so a loader that merely warns and goes on fails them
 * as well.
 */
using Authoring;
using Authoring.Body;
using Authoring.Records;
using Engine.Audio;

namespace Tests.Content;

/// <summary>Every file that ships is loaded as the program loads it, and nothing may complain.</summary>
public class ShippedFileTests : ProgramTest
{
    public static TheoryData<string> Languages => [.. LocalizationManager.supportedLanguages];

    /// <summary>Whatever listens for a change of language, as every loader of a list does, is held by this without being named.</summary>
    [Theory]
    [MemberData(nameof(Languages))]
    public void EveryTextLoads(string language)
    {
        // The language comes first, because the bucket titles below are looked up in the table
        // that this call loads.
        LocalizationManager.Required.ChangeLanguage(language);
        // Structures load over several frames, so their list must not be read before this flag is
        // set.
        Until(() => StructureManager.doneLoading);
        Frames(5);

        foreach (var record in StructureManager.structureList.Values.Select(structure => structure.fields))
        {
            Assert.NotEqual("", record.name);
            // A structure may lack a definition, but a link that is there must lead to a file.
            Assert.True(record.definition == null
                || Resources.Exists("Contentful/definitions/" + record.definition.getLinkEntryID()), record.name);
        }
        // Structures share diseases, so each link is followed once. The pattern also fails if the
        // disease cannot be created or if its name or text is empty.
        foreach (var link in StructureManager.structureList.Values.SelectMany(structure => structure.fields.nihDiseases)
            .DistinctBy(link => link.sys))
            Assert.True(NIHDiseaseJSON.CreateFromLink(link) is { fields: { name.Length: > 0, text.Length: > 0 } }, link.getLinkEntryID());
        foreach (string path in Resources.Under("Contentful/definitions"))
            Assert.NotEqual("", new DefinitionJSON(Resources.LoadJson(path)!).fields.text.ReturnStringForLocale(language));
        foreach (string unit in UnitLoader.Units)
        {
            // With fromResources the shipped file is read, not a downloaded copy.
            Assert.True(UnitLoader.Required.LoadUnit(unit, language, fromResources: true));
            Assert.All(UnitLoader.Required.GetBucketsForUnit(unit), bucket =>
                Assert.True(bucket.Assets.Count > 0 && LocalizationManager.Required.uiTextHash.ContainsKey(bucket.TitleID), bucket.Id));
        }
        Assert.Empty(Complaints);
    }

    /// <summary>Many diseases are declared for a group of the body that the close-up does not have.</summary>
    [Fact]
    public void WhatACloseUpShowsHasTheDiseasesOfItsOriginal()
    {
        Until(() => StructureManager.doneLoading);
        var structures = new Structures(new BuildContext(Path.Combine(ProjectRoot, "content"), Scratch, Scratch));
        // Pairs each part that has a scene with the entries of its lineage after the first. A
        // lineage of one entry gives no pair.
        var copies = structures.Parts.Where(part => structures.SceneOf(part) != null)
            .SelectMany(part => structures.Lineage(part).Skip(1), (part, original) => (Part: part, Original: original)).ToList();
        // Without any pair the query below would be empty and pass without having tested anything.
        Assert.NotEmpty(copies);
        // Only what the copy lacks counts. If the original has A and B and the copy has B and C,
        // the one line reported is about A.
        Assert.Empty(
            from copy in copies
            from missing in DiseasesOf(copy.Original).Except(DiseasesOf(copy.Part))
            select $"{copy.Part.Where}: {copy.Part.Label} lacks {missing}");

        // Diseases are looked up on a bare chain of scene objects, which Alone builds from the
        // part up to the ancestor whose ParentId is unknown. A null from readNIH counts as no
        // diseases.
        IEnumerable<string> DiseasesOf(BodyPart part) =>
            LocalizationManager.Required.readNIH(Alone(part))?.Select(disease => disease.disease) ?? [];

        // With its pieces, a group without diseases of its own would have theirs.
        SceneObject Alone(BodyPart part) =>
            new(part.ObjectName, structures.ById.TryGetValue(part.ParentId, out BodyPart? group) ? Alone(group) : null);
    }

    [Fact]
    public void EveryModelLoads()
    {
        Assert.All(Models.CloseUps.Append(TableObject.Model), model => Assert.True(Models.Load(model, new SceneObject(model))));
        Assert.Empty(Complaints);
    }

    [Fact]
    public void EveryFileDecodesAndWhatShipsInOneLanguageShipsInAll()
    {
        foreach (string file in Directory.GetFiles(Resources.Folder, "*", SearchOption.AllDirectories))
        {
            string path = Path.ChangeExtension(Path.GetRelativePath(Resources.Folder, file), null).Replace('\\', '/');
            // The extension picks the decoder. Text files outside "Contentful/" fall through to
            // the last arm, where an empty file counts as not loaded.
            object? loaded = Path.GetExtension(file) switch
            {
                ".txt" or ".json" when path.StartsWith("Contentful/") => Resources.LoadJson(path),
                ".png" or ".jpg" or ".svg" => Sprite.Load(path),
                ".wav" or ".ogg" => Resources.Load(path, Sound.Decode, ".wav", ".ogg"),
                ".tsv" => Resources.LoadTable(path),
                _ => Resources.LoadBytes(path) is { Length: > 0 } bytes ? bytes : null,
            };
            Assert.True(loaded != null, path);
            // A Chinese file, or an English one ending in ".txt", marks content that is split by
            // language. From "uiText_zh-Hans" the names "uiText_de", "uiText_ja" and so on are
            // derived, and each must exist.
            if (path.EndsWith("_zh-Hans") || (path.EndsWith("_en") && file.EndsWith(".txt")))
                Assert.All(LocalizationManager.supportedLanguages, language =>
                    Assert.True(Resources.Exists(InLanguage(path, language)), path));
        }
        Assert.Empty(Complaints);
    }

    /// <summary>Subtitles also have a folder for each language.</summary>
    private static string InLanguage(string path, string language) =>
        path[..(path.LastIndexOf('_') + 1)].Replace("/zh-Hans/", $"/{language}/") + language;
}
