namespace Gallery.Ui;

/// <summary>The canvas as the program sets it up, for examples of controls and screens.</summary>
public static class UiStage
{
    /// <summary>A scaled canvas on the theme's stage, with the texts of a language.</summary>
    public static UiRect Create(string theme = Theme.White, string language = "en", bool phone = false)
    {
        Theme.Current = theme;
        Host.Options = new() { Language = language, Device = phone ? UniversalAppMaster.Phone : UniversalAppMaster.Tablet };
        var canvas = new SceneObject("Canvas").Add<UiCanvas>();
        canvas.Object.Add<LocalizationManager>();
        canvas.Object.Add<UniversalAppMaster>();
        canvas.Object.Add<ScalingManager>();
        return canvas.AddFill("Stage", "stage").Stretch().Rect;
    }

    /// <summary>Goes through all languages and back, and fails on any label below <paramref name="root"/> that is cut off in one.</summary>
    public static IEnumerator<Wait> CheckAllLanguages(UiComponent root)
    {
        yield return Wait.Seconds(0.1f);
        var texts = LocalizationManager.Required;
        foreach (string language in LocalizationManager.supportedLanguages.Append(texts.currentLanguage).ToArray())
        {
            texts.ChangeLanguage(language);
            yield return Wait.EndOfFrame;
            if (root.Object.GetAllInChildren<Label>().Find(label => label.IsRunning && label.IsCutOff) is { } cut)
                throw new InvalidOperationException($"\"{cut.Text}\" is cut off in {language}.");
        }
    }
}
