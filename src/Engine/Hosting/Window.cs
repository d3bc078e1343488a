using System.Diagnostics;
using System.Text;
using Engine.Graphics;
using Engine.Input;
using Engine.Time;
using SDL;
using static SDL.SDL3;

namespace Engine.Hosting;

/// <summary>The one window of the program. This file: opening it and showing frames.</summary>
public sealed unsafe partial class Window : IFront
{
    const int SmallestWidth = 640, SmallestHeight = 360;
    const float WidestAspect = 100;
    const int CoreProfile = 1;
    static readonly TimeSpan PowerCheckInterval = TimeSpan.FromSeconds(5);

    const string DriverAdvice = """
        The game needs a graphics driver with OpenGL 3.3.
        On Debian or Ubuntu: sudo apt install libgl1 libgl1-mesa-dri. Elsewhere: install the driver of your graphics card.
        """;

    static Window? open;

    SDL_Window* handle;
    SDL_GLContextState* context;
    long lastPowerCheck;

    internal Window() { }

    public static Window? Current => open;

    public bool IsFullScreen
    {
        get => SDL_GetWindowFlags(handle).HasFlag(SDL_WindowFlags.SDL_WINDOW_FULLSCREEN);
        set => SDL_SetWindowFullscreen(handle, value);
    }

    public bool IsOnBattery
    {
        get
        {
            if (Stopwatch.GetElapsedTime(lastPowerCheck) < PowerCheckInterval) return field;
            lastPowerCheck = Stopwatch.GetTimestamp();
            return field = SDL_GetPowerInfo(null, null) == SDL_PowerState.SDL_POWERSTATE_ON_BATTERY;
        }
    }

    public string Title { set => SDL_SetWindowTitle(handle, value); }

    /// <summary>The PNG file that stands for the window wherever the desktop lists them.</summary>
    public string Icon
    {
        set
        {
            var picture = SDL_LoadPNG(value);
            SDL_SetWindowIcon(handle, picture);
            SDL_DestroySurface(picture);
        }
    }

    /// <summary>Draws only one frame in so many.</summary>
    public int DrawInterval { get; set; } = 1;

    /// <summary>A window that is open already stays as it is, with all that the GPU holds for it.</summary>
    /// <param name="suitsDisplay">The size is meant for an ordinary screen, and adapts to this one.</param>
    /// <exception cref="StartException"/>
    public static Window Open(
        string title, int width = Screen.DesignWidth, int height = Screen.DesignHeight, bool suitsDisplay = false)
    {
        if (open is not null) return open;

        var window = new Window();
        window.Create(title, width, height, suitsDisplay);
        window.Measure();
        window.WatchForSessionEnd();
        return window;
    }

    /// <summary>
    /// Opens the first window without making the game wait for the graphics driver. It is the game that moves to another
    /// thread, because systems tie a window to the main one. Returns when both have ended, even if one has failed.
    /// </summary>
    /// <param name="build">Runs on the other thread. It may keep the window, but must neither use it nor draw.</param>
    /// <param name="onceOpen">Runs on this thread, and must leave alone what is being built.</param>
    /// <inheritdoc cref="Open"/>
    public static void OpenBeside(
        string title, int width, int height, bool suitsDisplay, Action<Window> build, Action onceOpen)
    {
        if (open is not null) throw new InvalidOperationException("The window is open already.");

        var window = new Window();
        Screen.Resize(width, height);
        var building = Task.Factory.StartNew(() => build(window), TaskCreationOptions.LongRunning);
        try
        {
            window.Create(title, width, height, suitsDisplay);
            window.ShowBlack();
            onceOpen();
        }
        finally
        {
            building.GetAwaiter().GetResult();
        }

        // Only now, so that neither disturbs what is being built.
        window.Measure();
        window.WatchForSessionEnd();
    }

    /// <summary>Shows a message box, over the window if one is open, and waits until it is dismissed.</summary>
    public static void ShowMessageBox(string title, string message) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_WARNING, title, message, open is null ? null : open.handle);

    /// <summary>A window that cannot be seen is not drawn.</summary>
    public void Draw()
    {
        if (App.IsPaused || Clock.Frame % DrawInterval != 0) return;
        Screen.Draw();
        SDL_GL_SwapWindow(handle);
    }

    /// <summary>For good: textures and meshes do not find their way to a second window.</summary>
    public static void Close()
    {
        if (open is null) return;
        Device.Close();
        Desktop.HasWindow = false;
        SDL_GL_DestroyContext(open.context);
        SDL_DestroyWindow(open.handle);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        open = null;
    }

    /// <summary>
    /// Looking for a Wayland display would then print an error to the console. Other systems set DISPLAY too, for programs
    /// of another kind than this.
    /// </summary>
    static bool OnlyHasX11 => OperatingSystem.IsLinux()
        && Environment.GetEnvironmentVariable("DISPLAY") is { Length: > 0 }
        && string.IsNullOrEmpty(Environment.GetEnvironmentVariable("WAYLAND_DISPLAY"));

    static nint FindFunction(string name)
    {
        fixed (byte* text = Encoding.UTF8.GetBytes(name + "\0")) return SDL_GL_GetProcAddress(text);
    }

    void Create(string title, int width, int height, bool suitsDisplay)
    {
        // The game shows the syllables being composed in its own fields, and tells mouse and fingers apart itself.
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);

        // A pen is a mouse. Being a finger as well, it would click everything twice.
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);

        // Or the desktop would list it as "dotnet".
        SDL_SetAppMetadata(title, null, AppDomain.CurrentDomain.FriendlyName);

        // The close button then only asks to close the window.
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0"u8);
        if (OnlyHasX11) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
            throw new StartException($"There is no display to open a window on ({SDL_GetError()}).");

        if (suitsDisplay) (width, height) = FitToDisplay(width, height);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, CoreProfile);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        using var errorsAsAnswers = new X11ErrorTrap();
        handle = SDL_CreateWindow(title, width, height,
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE
            | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        context = handle is null ? null : SDL_GL_CreateContext(handle);
        if (context is null) throw new StartException($"{DriverAdvice}\n({SDL_GetError()})");

        X11Events.Watch();
        if (suitsDisplay) CenterWithTitleBar();
        SDL_SetWindowMinimumSize(handle, SmallestWidth, SmallestHeight);
        SDL_SetWindowAspectRatio(handle, Screen.NarrowestAspect, WidestAspect);
        SDL_GL_SetSwapInterval(0);
        Device.Open(FindFunction);
        Desktop.HasWindow = true;
        open = this;
    }

    /// <summary>A new window holds whatever was there, and the driver makes its buffers only when they are first used.</summary>
    void ShowBlack()
    {
        Device.Gl.Clear(Silk.NET.OpenGL.ClearBufferMask.ColorBufferBit);
        SDL_GL_SwapWindow(handle);
    }

    void WatchForSessionEnd()
    {
        if (SDL_GetCurrentVideoDriver() == "x11") SessionEnd.WatchX11();
        nint windows = SDL_GetPointerProperty(SDL_GetWindowProperties(handle), SDL_PROP_WINDOW_WIN32_HWND_POINTER, 0);
        if (windows != 0) SessionEnd.WatchWindows(windows);
    }

    void Measure()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(handle, &width, &height);
        SDL_Rect safe;
        float density = SDL_GetWindowPixelDensity(handle);
        Rect? safeArea = SDL_GetWindowSafeArea(handle, &safe)
            ? new Rect(safe.x * density, height - (safe.y + safe.h) * density, safe.w * density, safe.h * density)
            : null;
        Screen.Resize(width, height, safeArea);
        Screen.Dpi = Screen.OrdinaryDpi * SDL_GetWindowDisplayScale(handle);
    }
}
