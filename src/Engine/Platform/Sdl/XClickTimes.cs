using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Platform.Sdl;

/// <summary>
/// SDL's time stamps say when it got round to an event. Under X the events of the mouse's buttons get the time at which the X server saw
/// the button move.
/// </summary>
internal static unsafe class XClickTimes
{
    private const int ButtonPress = 4, ButtonRelease = 5, GenericEvent = 35;

    /// <summary>Of the X event that SDL is at; 0 unless that is a button's.</summary>
    private static ulong time;

    public static void Keep()
    {
        if (!OperatingSystem.IsLinux()) return;
        SDL_SetX11EventHook(&Note, 0);
        SDL_SetEventFilter(&Stamp, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Note(nint data, nint xEvent)
    {
        var cookie = (XGenericEventCookie*)xEvent;
        time = cookie->Head.Type switch
        {
            ButtonPress or ButtonRelease => ((XButtonEvent*)xEvent)->Time.Value,
            GenericEvent when cookie->Kind is ButtonPress or ButtonRelease && cookie->Data != 0 => ((XInputEvent*)cookie->Data)->Time.Value,
            _ => 0,
        };
        return true;
    }

    // SDL makes its own event of the X event before it turns to the next.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Stamp(nint data, SDL_Event* e)
    {
        if (time != 0 && e->Type is SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP)
            e->button.timestamp = time;
        return true;
    }

    // The beginnings of the structures in Xlib.h and XInput2.h.
    private readonly record struct XEventHead(int Type, CULong Serial, int IsSent, nint Display);

    private readonly record struct XButtonEvent(XEventHead Head, CULong Window, CULong Root, CULong Subwindow, CULong Time);

    private readonly record struct XGenericEventCookie(XEventHead Head, int Extension, int Kind, uint Cookie, nint Data);

    private readonly record struct XInputEvent(XEventHead Head, int Extension, int Kind, CULong Time);
}
