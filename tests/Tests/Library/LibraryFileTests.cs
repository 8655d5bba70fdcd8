/*
 * Checks what the library writes to its folder, what it accepts from there and what it leaves
 * alone. The tests add entries through the helpers of LibraryTest or put raw files in the folder,
 * then load the library again and compare names, numbers and the list of files. Several compare a
 * list of files taken beforehand with one taken afterwards, so a stray file fails them as surely
 * as a lost one. Others play a second program by changing files behind the library's back.
 */
namespace Tests.Library;

public sealed class LibraryFileTests : LibraryTest
{
    [Fact]
    public void AViewIsWrittenInTheKnownFormAndOnlyItsNameChangesLater()
    {
        var view = AddView("A <b> & c");
        // Builds the whole expected file, so the comparison covers spacing and order too; the name
        // has to be passed in already escaped.
        string Expected(string name, string more = "") => $"""
            <?xml version="1.0" encoding="utf-8"?>
            <ViewLibraryEntry xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xmlns:xsd="http://www.w3.org/2001/XMLSchema">
              <name>{name}</name>
              <index>0</index>
              <creationOrder>0</creationOrder>
              <thumbFileName>{view.fileID}_t.png</thumbFileName>
              <fileID>{view.fileID}</fileID>
              <allowRenaming>true</allowRenaming>
              <sample>false</sample>
              <timeline>{SkeletonScript}</timeline>
              <gender>male</gender>
              <scene />{more}
            </ViewLibraryEntry>
            """;
        Assert.Matches(@"^\d{18}_\d{1,7}$", view.fileID);
        Assert.Equal(Expected("A &lt;b&gt; &amp; c"), File.ReadAllText(view.GetPath()));

        // An element this program does not know must survive a rename, which shows that renaming
        // edits the stored text instead of writing the entry out afresh.
        const string OfANewerVersion = "\n  <colour>red</colour>";
        File.WriteAllText(view.GetPath(), Expected("A", OfANewerVersion));
        Library.Rename(view, "B");
        Assert.Equal(Expected("B", OfANewerVersion), File.ReadAllText(view.GetPath()));
    }

    [Fact]
    public void AnyNameIsStoredWithoutWhatAFileCannotHold()
    {
        var view = AddView("a\u0001\ud83d");
        foreach (var (typed, kept) in new[] { ("", ""), ("  ", "  "), (" 心臓 😀 ", " 心臓 😀 "), ("x\0\ud83dy\ude00\uffff", "xy") })
        {
            Assert.True(Library.Rename(view, typed));
            ReadAnew();
            Assert.Equal([kept], Names);
        }
    }

    [Fact]
    public void DamagedAndForeignFilesAreSkippedAndLeftWhereTheyAreAndTheUserIsTold()
    {
        string whole = File.ReadAllText(AddView("Whole").GetPath());
        // Each of these files fails in its own way: cut short, empty, a foreign root, a number
        // that is none, an external entity, an ending in capitals, and nesting 200,000 deep, which
        // would exhaust the stack of a recursive reader. The .tmp and .changing files belong to
        // the user and must not be taken for leftovers.
        Put("cut.view", whole[..(whole.Length / 2)]);
        Put("thumbs/cut_t.png", "its thumbnail");
        Put("empty.notecard", "");
        Put("page.view", "<html><body/></html>");
        Put("number.view", "<a><name>n</name><creationOrder>many</creationOrder></a>");
        Put("entity.view", "<!DOCTYPE a [<!ENTITY e SYSTEM \"file:///etc/hostname\">]><a><name>&e;</name></a>");
        Put("upper.VIEW", whole);
        Put("deep.view", string.Concat(Enumerable.Repeat("<a>", 200_000)) + string.Concat(Enumerable.Repeat("</a>", 200_000)));
        Put("letter.tmp", "mine");
        Put("plans.changing", "mine too");
        // A byte order mark, a foreign root name and an unknown element do no harm as long as
        // there is a name; gender and scene get defaults, and the ID comes from the file's name.
        Put("sparse.view", "\uFEFF<Other><unknown/><name>Sparse</name></Other>");
        string[] before = Files;

        ReadAnew();

        Assert.Equal(["Sparse", "Whole"], Names);
        // If the entry is of another type, default yields a tuple of nulls, and the comparison
        // fails instead of throwing.
        Assert.Equal(("male", "", "sparse"), Own[0] is ViewLibraryEntry sparse ? (sparse.gender, sparse.scene, sparse.fileID) : default);
        Assert.Equal(before, Files);
        Seconds(0.6f);
        string told = Assert.Single(UiFinder.VisibleTexts(), text => text.Contains("ViewsAndNotecards"));
        // The message ends with the first five names in order and an ellipsis; page.view sorts
        // after them and is therefore not named.
        Assert.Equal(["cut.view", "deep.view", "empty.notecard", "entity.view", "number.view", "…"], told.Split([' ', '\n'])[^6..]);
    }

    [Theory]
    [InlineData("../../victim.png")]
    [InlineData("..\\..\\victim.png")]
    [InlineData("VICTIM")]
    [InlineData("OTHER")]
    public void NothingThatAFileSaysReachesAnotherFile(string path)
    {
        // The victim lies outside the library's folder, so it does not appear in Files and is
        // checked separately at the end.
        string victim = Path.Combine(Host.UserFolder, "victim.png");
        SafeFile.Write(victim, new Picture(3, 3).EncodePng());
        var other = AddNotecard("Other");
        string[] before = Files;
        // Attribute arguments must be constants, so the words in capitals stand for paths known
        // only at run time: the victim's full path and the picture of another entry.
        path = path.Replace("VICTIM", victim).Replace("OTHER", other.targetImgPath);
        Put("bad.notecard", $"<a><name>Bad</name><fileID>../victim</fileID><sample>true</sample>"
            + $"<thumbFileName>{path}</thumbFileName><targetImgPath>{path}</targetImgPath></a>");
        Library.LoadLibrary();

        // The entry is found as "bad", after its file, although the file claims the ID
        // "../victim".
        var bad = Library.GetEntryWithFileID("bad")!;
        Assert.Null(bad.LoadThumbTex());
        Assert.True(Library.Rename(bad, "Worse"));
        Assert.True(Library.DeleteElement(bad));
        // The list was taken before bad.notecard was put there, so deleting must remove that file
        // and nothing else.
        Assert.Equal(before, Files);
        Assert.Equal([victim], Directory.GetFiles(Host.UserFolder, "victim*"));
    }

    [Fact]
    public void AThumbnailWithThePixelsOfAWallIsNotTakenIn()
    {
        var view = AddView("Bomb");
        // Sixteen million pixels of one grey pack into a small file, so the file's size alone does
        // not give it away.
        using var bitmap = new SkiaSharp.SKBitmap(new SkiaSharp.SKImageInfo(4000, 4000, SkiaSharp.SKColorType.Gray8));
        using var png = bitmap.Encode(SkiaSharp.SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(view.GetThumbPath(), png.ToArray());
        // Drops the picture held in memory, so that loading has to go to the file.
        view.thumb = null;
        Assert.Null(view.LoadThumbTex());
    }

    [Fact]
    public void DeletingTakesThePicturesAlongAndKeepsTheOrderOverARestart()
    {
        var (a, b, c, d) = (AddView("Z"), AddNotecard("B"), AddView("Y"), AddView("D"));
        Library.DeleteElement(b);
        Assert.Equal([0, 1, 2], Own.Select(entry => entry.creationOrder));
        Assert.DoesNotContain(Files, file => file.Contains(b.fileID!));
        Library.Rename(d, "X");
        // D was stored with 3 and moved up to 2 in memory when B was deleted. The new view gets 4,
        // not 3, because a 3 could meet the one still in D's file at the next load.
        Assert.Equal(4, AddView("W").creationOrder);

        ReadAnew();
        Assert.Equal(["Z", "Y", "X", "W"], Names);
        Assert.Distinct(Own.Select(entry => entry.creationOrder));
    }

    [Fact]
    public void TheNumbersThatMovedUpAfterADeleteCanBeStored()
    {
        var (a, b, _, _) = (AddView("A"), AddView("B"), AddNotecard("C"), AddView("D"));
        Library.DeleteElement(b);
        string first = File.ReadAllText(a.GetPath());
        // Deleting B moves C from 2 to 1 and D from 3 to 2. The task writes the entries after A,
        // and the frames that follow give it time to finish.
        Library.StartTask(Library.ResaveLaterFavorites(a.creationOrder));
        Frames(5);

        ReadAnew();
        Assert.Equal([("A", 0), ("C", 1), ("D", 2)], Own.Select(entry => (entry.name, entry.creationOrder)));
        // A's file must be untouched. The default of -1 tells a mark that was set back to 0 from
        // one that was never stored.
        Assert.Equal((first, 0), (File.ReadAllText(a.GetPath()), Preferences.GetInt("_in_process_of_saving_favorites", -1)));
    }

    [Fact]
    public void WhatASecondProgramDidIsNotUndoneAndShowsWhenTheWindowComesBack()
    {
        var (first, renamed, deleted) = (AddView("First"), AddView("Old"), AddView("Gone"));
        // Three changes go past the library: a file rewritten, an entry deleted through its own
        // method, and a new one saved. The library's list knows of none of them yet.
        File.WriteAllText(renamed.GetPath(), File.ReadAllText(renamed.GetPath()).Replace("Old", "New"));
        deleted.Delete();
        new ViewLibraryEntry("Theirs", SkeletonScript, "male", "") { creationOrder = 3 }.Save();

        Library.DeleteElement(first);
        Host.FocusChanged.Raise(true);

        Assert.Equal(["New", "Theirs"], Names);
        // The entry already in memory takes the new name; it is not replaced by another object, so
        // references held elsewhere stay good.
        Assert.Same(renamed, Own[0]);
        Assert.False(Library.Rename(deleted, "Back"));
        Assert.False(File.Exists(deleted.GetPath()));
    }

    [Fact]
    public void AStartLeavesTheUnfinishedSaveOfARunningProgramAlone()
    {
        var view = new ViewLibraryEntry("Under way", SkeletonScript, "male", "");
        LibraryFolder.Change(view.fileID!, () =>
        {
            // A thumbnail without its view looks just like the remains of a killed program. Only
            // the change in progress for this ID tells the two apart, so loading the library in
            // the middle of it must not clear the picture away.
            SafeFile.Write(view.GetThumbPath(), new Picture(4, 4).EncodePng());
            string[] before = Files;
            Library.LoadLibrary();
            Assert.Equal(before, Files);
            view.Save();
        });
        Assert.Equal([$"{view.fileID}.view", $"thumbs/{view.fileID}_t.png"], Files);
    }

    [Fact]
    public void NamesAreNumberedSortedAndFound()
    {
        foreach (string name in (string[])["Tummy", "My view", "My", "My 2", "Saved View of my knee"]) AddView(name);
        // "My" is taken and gets a number, while "my" is free because case counts here.
        Assert.Equal(("My 1", "my"), (Library.GetNextAvailableName("My"), Library.GetNextAvailableName("my")));
        Preferences.SetString(FavoritesManager.SortKey, FavoritesManager.ByName);
        AddNotecard("Amy");

        // So short a query counts as a word or its beginning.
        Assert.Equal(["My favorite 1024", "My 2 favorite 512", "My view favorite 512"],
            Library.Search("MY").Select(hit => $"{Library.entryList[int.Parse(hit.id!)].name} {hit.type} {(int)hit.priority}")
                .Where(hit => !hit.Contains(" tour ")));
    }
}
