namespace Veltis.Annotation;

/// <summary>The view controller's way to the pen and the notes, which it knows nothing of itself.</summary>
public static class DrawingSwitch
{
    private const string TipsShownKey = "_everShownTipsCreate";

    extension(guiMenu menu)
    {
        public void drawButton() => menu.ActivateDrawButton(!AnnotateMode.IsDrawing);

        public void ActivateDrawButton(bool shouldActivate)
        {
            if (Preferences.GetInt(TipsShownKey) != 1)
            {
                menu.tipsFlag = true;
                Preferences.SetInt(TipsShownKey, 1);
            }
            TelestraterManager.Required.setActive(shouldActivate);
        }

        public void helpButton() => menu.toggleButtons("help");

        public void searchButton() => menu.toggleButtons("search");

        public void maxMinButton()
        {
            menu.screenMode = menu.screenMode == guiMenu.Minimized ? guiMenu.Maximized : guiMenu.Minimized;
            if (menu.screenMode == guiMenu.Minimized) menu.toggleButtons("maximize");
        }

        /// <summary>Clears the notes away before another tool opens, without a question.</summary>
        /// <param name="inValue">The tool's name. Notes stay for "draw", and for "maximize" unless the pen is out.</param>
        public void toggleButtons(string inValue)
        {
            if (inValue == "draw" || (inValue == "maximize" && !AnnotateMode.IsDrawing)) return;
            TextboxManager.Required.DestroyTextboxes();
            if (inValue == "maximize") menu.ActivateDrawButton(false);
        }
    }
}
