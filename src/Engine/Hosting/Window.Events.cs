using Engine.Graphics;
using Engine.Input;
using SDL;
using static SDL.SDL3;
using static SDL.SDL_EventType;

namespace Engine.Hosting;

// What the desktop tells the window becomes input.
public sealed unsafe partial class Window
{
    const Key FullScreenKey = Key.F11;

    /// <summary>The system's numbers for the fingers on the screen; the game's are the places in this list, from 1.</summary>
    readonly List<SDL_FingerID?> fingers = [];
    Rect? caret;

    /// <summary>While a script plays, neither a passing mouse nor another window that takes the focus may disturb it.</summary>
    public bool IgnoresPeople { get; set; }

    float PixelsPerPoint => SDL_GetWindowPixelDensity(handle);

    public void ReadInput()
    {
        FollowCaret();
        for (SDL_Event happened; SDL_PollEvent(&happened);) Take(happened);
    }

    void Take(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED: Measure(); break;

            // On Linux the first says that Wayland has gone, elsewhere that the player quits through the system's menu.
            case SDL_EVENT_QUIT when OperatingSystem.IsLinux(): SessionEnd.SaveAndEndProcess(); break;
            case SDL_EVENT_QUIT or SDL_EVENT_WINDOW_CLOSE_REQUESTED: App.AskToClose(); break;
            case var _ when IgnoresPeople: break;

            case SDL_EVENT_KEY_DOWN:
                if ((Key)e.key.scancode == FullScreenKey && !e.key.repeat) IsFullScreen = !IsFullScreen;
                InputFeed.Press((Key)e.key.scancode);
                break;
            case SDL_EVENT_KEY_UP: InputFeed.Release((Key)e.key.scancode); break;
            case SDL_EVENT_TEXT_INPUT: InputFeed.Type(e.text.GetText() ?? ""); break;
            case SDL_EVENT_TEXT_EDITING: InputFeed.Compose(e.edit.GetText() ?? ""); break;

            case SDL_EVENT_MOUSE_MOTION: InputFeed.MoveMouse(ToScreen(e.motion.x, e.motion.y)); break;
            case SDL_EVENT_MOUSE_BUTTON_DOWN:
                InputFeed.MoveMouse(ToScreen(e.button.x, e.button.y));
                InputFeed.Press((MouseButton)e.button.button);
                break;
            case SDL_EVENT_MOUSE_BUTTON_UP: InputFeed.Release((MouseButton)e.button.button); break;
            case SDL_EVENT_MOUSE_WHEEL: InputFeed.TurnWheel(new(e.wheel.x, e.wheel.y)); break;

            case SDL_EVENT_FINGER_DOWN: TakeFinger(e.tfinger, TouchStage.Began); break;
            case SDL_EVENT_FINGER_MOTION: TakeFinger(e.tfinger, TouchStage.Moved); break;
            case SDL_EVENT_FINGER_UP: TakeFinger(e.tfinger, TouchStage.Ended); break;
            case SDL_EVENT_FINGER_CANCELED: TakeFinger(e.tfinger, TouchStage.Canceled); break;

            // Wayland does not say that a window is minimised, only that nobody sees it, and some desktops never take that back.
            case SDL_EVENT_WINDOW_MINIMIZED or SDL_EVENT_WINDOW_OCCLUDED: App.IsPaused = true; break;
            case SDL_EVENT_WINDOW_RESTORED or SDL_EVENT_WINDOW_MAXIMIZED or SDL_EVENT_WINDOW_EXPOSED: App.IsPaused = false; break;
            case SDL_EVENT_WINDOW_FOCUS_GAINED:
                App.HasFocus = true;
                App.IsPaused = false;
                break;
            case SDL_EVENT_WINDOW_FOCUS_LOST:
                InputFeed.LetGoOfEverything();
                App.HasFocus = false;
                break;
        }
    }

    Vector2 ToScreen(float x, float y) => new(x * PixelsPerPoint, Screen.Height - y * PixelsPerPoint);

    void TakeFinger(in SDL_TouchFingerEvent finger, TouchStage phase)
    {
        // A touch pad moves the mouse; its fingers are not on the picture.
        if (SDL_GetTouchDeviceType(finger.touchID) != SDL_TouchDeviceType.SDL_TOUCH_DEVICE_DIRECT) return;

        int place = fingers.IndexOf(finger.fingerID);
        if (place < 0)
        {
            if (!fingers.Contains(null)) fingers.Add(null);
            place = fingers.IndexOf(null);
        }
        fingers[place] = phase is TouchStage.Ended or TouchStage.Canceled ? null : finger.fingerID;
        InputFeed.Finger(place + 1, new Vector2(finger.x, 1 - finger.y) * Screen.Size, phase);
    }

    /// <summary>The input method is on only while a field takes text, or it would swallow the keys that steer.</summary>
    void FollowCaret()
    {
        if (TextInput.Caret == caret) return;
        if (TextInput.Caret is { } place)
        {
            var corner = new Vector2(place.Left, Screen.Height - place.Top) / PixelsPerPoint;
            var size = place.Size / PixelsPerPoint;
            var area = new SDL_Rect { x = (int)corner.X, y = (int)corner.Y, w = (int)size.X, h = (int)size.Y };
            SDL_SetTextInputArea(handle, &area, cursor: 0);
            if (caret is null) SDL_StartTextInput(handle);
        }
        else SDL_StopTextInput(handle);
        caret = TextInput.Caret;
    }
}
