/*
 * Describes the newsletter pop-up, with its field, link and buttons, and hands it to the
 * PopupManager. Each way out calls finished, and only "no_thanks" passes false. Subscribing also
 * passes the address to Newsletter and its result to OnboardingManager.
 */
namespace Veltis.Services;

public static class RegistrationPopup
{
    /// <summary>Offers the newsletter.</summary>
    /// <param name="finished">
    /// Told whether to ask again later (true) or never. A sign-up counts as later until it has arrived: it may be made offline.
    /// </param>
    public static void OpenRegistrationPopupWindow(this PopupManager popups, Action<bool> finished)
    {
        static EventHit Registering(string what) => new("Register pop-up", "Register: " + what);

        void Subscribe(PopupWindow window)
        {
            // Without a usable entry nothing is reported or sent, but finished(true) still runs,
            // so the user is asked again.
            bool isEmpty = window.Typed is "" or "Email";
            if (!isEmpty) Registering("Register").send();
            finished(true);
            // Comes after finished(true), so that what the caller does for "later" cannot undo it.
            if (!isEmpty) OnboardingManager.instance?.StopRemindingAfter(Newsletter.Subscribe(window.Typed));
        }

        // Shared by the upper button and Back, so both mean "later".
        var remind = new PopupAnswer("remind_me", _ => finished(true), Registering("Remind"));
        popups.Open(new(PopupID.Registration, "email")
        {
            BackStackID = "registration_popup",
            BodyTextID = "register_email_gdpr",
            Elements = card =>
            {
                card.AddInputFieldElement();
                card.AddLinkTextElement("see_privacy_policy", () =>
                {
                    Registering("Privacy Policy Link").send();
                    Newsletter.OpenPrivacyPolicy();
                });
            },
            Buttons = [new("no_thanks", _ => finished(false), Registering("Ignore")), new("subscribe", Subscribe) { Highlighted = true }],
            UpperButton = remind,
            Backdrop = null,
            Back = remind,
            Layer = UiLayers.PopupsOverOnboarding,
        });
    }
}
