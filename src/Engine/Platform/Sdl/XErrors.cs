using System.Runtime.InteropServices;

namespace Engine.Platform.Sdl;

/// <summary>Xlib ends the process at any request that fails, such as the first one for OpenGL where there is no driver.</summary>
internal static unsafe class XErrors
{
    /// <summary>Leaves it to the call that made the request to fail, so that the user can be told.</summary>
    public static void Survive()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libX11.so.6", out nint xlib)) return;
        var setHandler = (delegate* unmanaged<delegate* unmanaged<nint, nint, int>, nint>)NativeLibrary.GetExport(xlib, "XSetErrorHandler");
        setHandler(&Ignore);
    }

    [UnmanagedCallersOnly]
    private static int Ignore(nint display, nint error) => 0;
}
