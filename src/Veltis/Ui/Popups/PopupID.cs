/*
 * Keys the popups: PopupManager.Open ignores a request while a window with the same value is still
 * listed, even one sliding out. Openers that share a value, as the share and link notices do,
 * therefore shut each other out.
 */
namespace Veltis.Ui;

/// <summary>Of each, at most one window is open.</summary>
public enum PopupID
{
    None, Startup, Registration, RenameFavorite, ShareLinkDifferentVersion, AnnotateWarning, GamesparksWarning, IsolateWarning,
    LargeDownloadWarning, QuitAppWarning, AllowHealthDataAccess, AccessOrEnterHealthData, CreateTour, CreateNotecard, CreateFavorite,
    DeleteLibraryContent, CreateTourError, ARAdjustModel, ARDisabledFeature, ARCameraRequired, ARPlaneDetection, ARIncompatible,
    ARSettings, ARShare, ARSharedSessionOptions, ARNoSharedSessions, ARExitSharedSessionHost, ARExitSharedSessionClient,
    NotAvailableInSharedAR, ARSharedSessionDisconnected, ARSharedSessionNeedsInternet, ARSharedSessionUpdateRequired,
    ARHavingTroubleSharedSession, ARHostRequest,
}
