/*
 * Tests the index behind the search without its screen: how terms are folded, how hits are ranked
 * and filtered, and which structure comes first for the words people use. Some tests replace the
 * index with a few entries made by Entry and Use, so that the whole order can be stated; the
 * others ask the real body in each language. Names is the common way to ask, and gives the names
 * of the hits in their order. The language or sex has to be set before the search that depends on
 * it.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Tests.Search;

public sealed partial class AnatomySearchTests : ProgramTest
{
    private static AnatomySearch Index => AnatomySearch.Instance;

    /// <summary>
    /// The flag asks for a second spelling, which is null where the language has none. German has
    /// two: ä becomes "ae" or plain "a", and ß "ss" or "s". A closed tag at the front is dropped,
    /// square brackets before round ones and each kind once, so "(a) [b] c" keeps "[b]", while the
    /// unclosed "[femur" stays as it is. Japanese is put in lower case but keeps its accents.
    /// </summary>
    [Theory]
    [InlineData("en", "[old] (left) FEMUR ", "femur", null)]
    [InlineData("en", "[femur", "[femur", null)]
    [InlineData("en", "(a) [b] c", "[b] c", null)]
    [InlineData("de", "Großer Gesäßmuskel", "grosser gesaessmuskel", "groser gesasmuskel")]
    [InlineData("es", "Riñón, FÉMUR", "rinon, femur", null)]
    [InlineData("fr", "Œsophage, cæcum, crâne", "osophage, cacum, crane", null)]
    [InlineData("it", "Cavità", "cavita", null)]
    [InlineData("ja", " 大腿骨（右）É", "大腿骨（右）é", null)]
    public void TermsAreFoldedByLanguage(string language, string term, string folded, string? alternative)
    {
        LocalizationManager.Required.ChangeLanguage(language);
        Assert.Equal((folded, alternative), (AnatomySearch.ModifySearchTerm(term, false), AnatomySearch.ModifySearchTerm(term, true)));
    }

    [Fact]
    public void HitsRankByScoreThenByPlaceThenByAlphabet()
    {
        (string Name, string Latin)[] ranked =
        [
            ("Tibo", ""), ("Tibo cage", "Tibo"), ("[z] Tibo angle", "Tibous"), ("Tibo head", "Tibous"),
                ("Tibo neck", "X tibo"), ("Tibo arch", "The tibo"),
            ("Tibo wall", ""), ("Stibo", ""), ("Astibol", ""), ("X tibo", ""), ("Best tibo", ""),
            ("Crest", "Tibo"), ("Wall", "Tibosus"), ("Plate", "Stibosa"), ("Lamina", "Lamina stibosa"),
        ];
        // The entries go in backwards, so their order in the index cannot produce the expected one
        // by luck. Two more must not turn up: "Femur" does not match, and the entry without a name
        // is left out although its Latin matches. The "#tag" has to be cut from the names shown.
        Use([Entry("Femur", "Os"), Entry("", "Tibo"), .. ranked.Reverse().Select(entry => Entry(entry.Name + "#tag", entry.Latin))]);
        // "[z] Tibo angle" comes before "Tibo head" because its tag does not count in the
        // alphabet. "X tibo" comes before "Best tibo" because it matches at index 2 and not 5.
        Assert.Equal(ranked.Select(entry => entry.Name), Names("tibo"));
        // "[all]" folds to nothing and matches all that has a name: the 15 ranked entries and
        // "Femur".
        Assert.Equal(ranked.Length + 1, Names("[all]").Length);
    }

    [Fact]
    public void AGermanHitWithoutItsUmlautIsPlacedWhereItMatches()
    {
        LocalizationManager.Required.ChangeLanguage("de");
        Use(Entry("Innerer Schädel"), Entry("Ein Schadstoff"));
        // Without its umlaut the query fits "schadel", the second spelling, at index 8, behind
        // "schadstoff" at index 4.
        Assert.Equal(["Ein Schadstoff", "Innerer Schädel"], Names("schad"));
        // Typed with the umlaut, the query fits Schädel in its main spelling, and that outweighs
        // the earlier place of the other.
        Assert.Equal(["Innerer Schädel", "Ein Schadstoff"], Names("schäd"));
    }

    [Fact]
    public void TheSystemsCultureDoesNotChangeWhatMatches()
    {
        var before = CultureInfo.CurrentCulture;
        CultureInfo.CurrentCulture = new("tr-TR");
        try
        {
            Use(Entry("Ilium"), Entry("Tibia"));
            Assert.Equal(["Ilium"], Names("ILI"));
        }
        finally
        {
            // The culture is put back even when the assertion fails, or later code in the same
            // context would run under Turkish rules.
            CultureInfo.CurrentCulture = before;
        }
    }

    [Fact]
    public void TheFilterKeepsHitsOfAnyChosenSystemExceptInAnExtraScene()
    {
        Use(Entry("a1", systems: "arteries|veins"), Entry("a2", systems: "veins"), Entry("a3", systems: "none|nervous"),
            Entry("a4", systems: "skeletal", scene: "eye"), Entry("b", systems: "muscular"));
        // Only a1 has arteries. The systems reported are those of the hits that pass, so the
        // nervous system of a3 is missing.
        Assert.Equal(["a1"], Index.PerformSearch("a", ["arteries"], out var systems).Select(hit => hit.name));
        Assert.Equal(["arteries", "veins"], systems);
        // This filters the last search anew without a query. It brings back a2, which the narrower
        // filter had hidden, so the hits must be kept unfiltered.
        Assert.Equal(["a1", "a2"], Index.UpdateSearchResultsWithFilters(["veins", "arteries"]).Select(hit => hit.name));
        // A search from the menu's content ignores both the filter and the scene, and finds all
        // four that contain an "a".
        Assert.Equal(4, Index.PerformSearch("a", ["arteries"], out _, fromContentSearch: true).Count);

        guiMenu.Required.currExtraScene = "eye";
        // In an extra scene only its own structures count, and a4 is found although it is skeletal
        // and arteries were asked for.
        Assert.Equal(["a4"], Index.PerformSearch("a", ["arteries"], out _).Select(hit => hit.name));
    }

    [Theory]
    [InlineData("female", FemurFemale)]
    [InlineData("male", FemurMale)]
    public void OfTwinsOnlyTheCurrentOneIsFoundButWhatOneSexHasAloneAlways(string sex, string femur)
    {
        // Twins share one name, so the id tells which of them was found; it follows the sex set
        // here.
        Gender.setGender(sex);
        Assert.Equal([femur], Index.PerformSearch("femur (thigh bone), l", null, out _).Select(hit => hit.id));
        Assert.Contains("Prostate", Names("prost"));
        Assert.Contains(Names("uter"), name => name.StartsWith("Uterus"));
    }

    [Theory]
    [InlineData("en", "ACL=Anterior cruciate; LAD=Anterior interventricular; brain=Brain; hip=Hip bone; L4=Lumbar vertebra L4; "
        + "gallbladder=Gallbladder; backbone=Vertebral column; kneecap=Patella; collarbone=Clavicle; breastbone=Sternum; jaw=Mandible; "
        + "rib cage=Thoracic cage; shin=Tibia; pelvis=Pelvic girdle; biceps=Biceps brachii,; quads=Quadriceps; abs=Rectus abdominis; "
        + "achilles=Achilles; IVC=Inferior vena cava; windpipe=Trachea; voice box=Larynx; vocal cords=Vocal fold; appendix=Vermiform; "
        + "gullet=Esophagus; testicle=Testis; adrenal=Adrenal; CN 7=Facial nerve; eardrum=Tympanic membrane; ureter=Ureter,; "
        + "meniscus=Medial meniscus; jugular=Internal jugular; thumb=Proximal phalanx of the thumb; testicles=Testis; cranial nerve 5=Trigeminal; femurs=Femur; "
        + "rotator cuff=Rotator cuff; masseter=Masseter,; carotid=Carotid arteries; lungs=Lung,; lung=Lung,; "
        + "left ventricle=Back half of the left ventricle; "
        + "jugular vein=Internal jugular vein, L; common carotid=Common carotid artery, L; medulla oblongata=Medulla oblongata; "
        + "digastric=Digastric, L")]
    [InlineData("de",
        "Rückgrat=Wirbelsäule; Darm=Unterer Verdauungstrakt; Kreuzband=Vorderes Kreuzband; L4=Lendenwirbel L4; Ischias=Nervus ischiadicus")]
    [InlineData("es", "matriz=Útero; gemelos=Músculo gastrocnemio; costillas=Caja torácica; LCA=Ligamento cruzado anterior; riñones=Riñón")]
    [InlineData("fr", "rotule=Patella; péroné=Fibula; colonne=Colonne vertébrale; cordes vocales=Pli vocal; jugulaire=Veine jugulaire int; "
        + "Plexus lombal, G=Plexus lombaire")]
    [InlineData("it", "anca=Osso dell’anca; occhio=Occhi; costole=Gabbia toracica; reni=Rene; carotide=Arterie carotidi")]
    [InlineData("ja", "ひざのお皿=膝蓋骨; ひざこぞう=膝蓋骨; あばらぼね=胸郭; いぶくろ=胃; のうみそ=脳; 前十字靭帯=前十字靱帯; 頚椎=頸椎; 背骨=脊柱; 膣=腟; すい臓=膵臓; アキレス腱=アキレス腱")]
    [InlineData("zh-Hans", "脊梁骨=脊柱; 膝盖骨=髌骨; 二头肌=肱二头肌; 喉结=甲状软骨; 颈静脉=颈内静脉")]
    public void AnEverydayWordBeatsAnyAccidentInsideAnotherName(string language, string cases)
    {
        // Each case reads "what is typed=how the first hit begins". A comma at the end, as in
        // "Ureter,", demands that the bare name is over there, so a piece such as "name (part)"
        // does not pass.
        LocalizationManager.Required.ChangeLanguage(language);
        Assert.All(cases.Split("; ").Select(pair => pair.Split('=')), pair =>
            Assert.StartsWith(pair[1], Names(pair[0])[0], StringComparison.Ordinal));
    }

    [Theory]
    [InlineData("en", "fem", "Femur")]
    [InlineData("en", "fémur", "Femur")]
    [InlineData("en", "womb", "Uterus")]
    [InlineData("en", "right femur", "Femur (thigh bone), R")]
    [InlineData("fr", "tibia droit", "Tibia, D")]
    [InlineData("en", "artery femoral", "Femoral artery")]
    [InlineData("de", "schadel", "Schädel")]
    [InlineData("de", "schaedel", "Schädel")]
    [InlineData("es", "corazon", "Corazón")]
    [InlineData("fr", "coeur", "Cœur")]
    [InlineData("it", "cuore", "Cuore")]
    [InlineData("ja", "大腿骨", "大腿骨")]
    [InlineData("ja", "だいたいこつ", "大腿骨")]
    [InlineData("ja", "シンゾウ", "心臓")]
    [InlineData("ja", "ｆｅｍｕｒ", "大腿骨")]
    [InlineData("zh-Hans", "股骨", "股骨")]
    public void WhatAStudentTypesFindsTheStructureFirst(string language, string typed, string name)
    {
        // The cases cover beginnings of words, missing or surplus accents, swapped words, a side
        // put into words, kana in place of kanji, and full-width letters. Only the first hit
        // counts.
        LocalizationManager.Required.ChangeLanguage(language);
        Assert.StartsWith(name, Names(typed)[0], StringComparison.Ordinal);
    }

    /// <summary>
    /// The label of an object is what the structure was once called in English. In the other languages a former name stands among
    /// its further words. A piece of the same name is found as the whole.
    /// </summary>
    [Theory]
    [InlineData("en")]
    [InlineData("de")]
    [InlineData("es")]
    [InlineData("fr")]
    [InlineData("it")]
    [InlineData("ja")]
    [InlineData("zh-Hans")]
    public void EveryNameThatAStructureEverHadFindsIt(string language)
    {
        LocalizationManager.Required.ChangeLanguage(language);
        // The query collects each name that fails to find its structure, so an empty result is
        // success and a failure lists them all. Structures whose object name begins with "^" are
        // skipped; an id without an object is still checked.
        Assert.Empty(
            from id in StructureManager.GetAllStructureIDs()
            where XMLFunctions.Required.Find(id) is not { Name: ['^', ..] }
            let record = StructureManager.structureList[id]
            from name in record.GetSearchWords().Append(record.fields.name)
            where !Index.PerformSearch(name, null, out _, fromContentSearch: true)
                .Exists(hit => hit.id == id || hit.name == record.fields.name)
            select $"{id} by {name}");
    }

    /// <summary>
    /// Who types "vertebral artery" or "digastric" wants all of it, and not the piece that comes first. The halves of the chest are its
    /// two sides, like those of the back.
    /// </summary>
    [Fact]
    public void WhatHasPiecesIsThereAsAWhole() => Assert.Empty(
        from id in StructureManager.GetAllStructureIDs()
        where StructureManager.structureList[id].fields.scene == ""
        let name = StructureManager.GetStructureName(id)!
        let piece = Piece().Match(name)
        where piece.Success
        group name by (Whole: name[..piece.Index], Group: XMLFunctions.Required.Find(id)?.Parent) into pieces
        let groupID = UtilityFunctions.getID(pieces.Key.Group!)
        where pieces.Key.Whole != "Muscles of the chest" && pieces.Select(StructureTexts.WithoutSide).Distinct().Count() > 1
            && StructureManager.GetStructureName(groupID)?.StartsWith(pieces.Key.Whole, StringComparison.Ordinal) != true
        select string.Join("; ", pieces));

    /// <summary>Of the body, "pupil" finds the iris.</summary>
    [Theory]
    [InlineData("Pupil")]
    [InlineData("Healthy bone")]
    public void InTheMenuWhatBearsANameComesBeforeWhatOnlyGoesByIt(string name) =>
        Assert.Equal(name, Index.PerformSearch(name, null, out _, fromContentSearch: true)[0].name);

    /// <summary>
    /// The lone half of a surrogate pair and the noncharacter are not valid text, and must give an
    /// empty list without an exception.
    /// </summary>
    [Fact]
    public void NonsenseFindsNothing() => Assert.All(["qqq", "|", "\ud83d", "\ufffe", "<b>"], typed => Assert.Empty(Names(typed)));

    /// <summary>What tells a piece from its whole, before the side: "(anterior belly)" or ", cervical part".</summary>
    [GeneratedRegex(@"(?:, (?![LR]$)| \()[^,()]+\)?(?=, [LR]$|$)")]
    private static partial Regex Piece();

    private static string[] Names(string query) => [.. Index.PerformSearch(query, null, out _).Select(hit => hit.name)];

    /// <summary>
    /// The entries replace the whole index, so nothing of the real body mixes with them.
    /// </summary>
    private static void Use(params AnatomySearchResult[] entries) => Index.SetIndex(entries);

    /// <summary>
    /// Builds the entry by way of JSON, so it is read by the same CreateFromJSON that parses a
    /// record. The name serves as the id too, and systems are parted by "|".
    /// </summary>
    private static AnatomySearchResult Entry(string name, string latinName = "", string systems = "skeletal", string scene = "none") =>
        new(StructureJSON.CreateFromJSON(
            JsonSerializer.Serialize(new { fields = new { objectId = name, name, latinName, scene, systems = systems.Split('|') } })));
}
