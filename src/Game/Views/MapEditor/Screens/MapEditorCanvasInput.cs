using Engine.Input;
using Engine.Interface;
using Engine.Scene;

namespace Thornveil.MapEditor;

/// <summary>One pointer over the map works the tools; two, the wheel and the other mouse buttons move the view.</summary>
public sealed class MapEditorCanvasInput : Behaviour, IPressHandler, IDragHandler, IWheelHandler
{
    const float ZoomIn = 0.9f, ZoomOut = 1.1f;

    MapEditorCamera camera = null!;
    Vector2 lastPointer, lastMouse;
    float previousPinchDistance;
    bool isPanningByButton, twoTouchOccurred;

    /// <summary>It rests until it has tools; the gallery shows its skin without any.</summary>
    public MapEditorCanvasInput() => Enabled = false;

    [NotCopied] public MapEditorTools Tools { get; private set; } = null!;

    /// <summary>Null while the pointer is over anything but the map.</summary>
    public MapPoint? HoveredCell => IsOverTheMap(PointerPosition) ? camera.CellAt(PointerPosition) : null;

    static Vector2 PointerPosition => Touches.All is [.., var newest] ? newest.Position : Mouse.Position;

    public void Initialize(MapEditorTools tools, MapEditorCamera editorCamera)
    {
        Tools = tools;
        camera = editorCamera;
        Enabled = true;
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        lastPointer = pointer.Position;
        twoTouchOccurred = Touches.All.Length > 1;
        if (!twoTouchOccurred) Tools.Press(camera.CellAt(pointer.Position));
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (twoTouchOccurred) return;
        if (Tools.Tool == MapEditorToolKind.Pan) camera.Pan(pointer.Position - lastPointer);
        else Tools.DragTo(camera.CellAt(pointer.Position));
        lastPointer = pointer.Position;
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        if (pointer.IsCanceled) Tools.Interrupt();
        else Tools.Release(camera.CellAt(pointer.Position));
    }

    public void OnWheel(PointerEvent pointer)
    {
        float eachNotch = pointer.Wheel.Y > 0 ? ZoomIn : ZoomOut;
        camera.Zoom(MathF.Pow(eachNotch, Math.Abs(pointer.Wheel.Y)), pointer.Position);
    }

    protected override void OnUpdate()
    {
        if (Touches.All is [var first, var second, ..]) Pinch(first, second);
        else previousPinchDistance = 0;

        bool isHeld = Mouse.IsDown(MouseButton.Middle) || Mouse.IsDown(MouseButton.Right);
        bool isPressed = Mouse.WasPressed(MouseButton.Middle) || Mouse.WasPressed(MouseButton.Right);
        if (isPanningByButton) camera.Pan(Mouse.Position - lastMouse);
        isPanningByButton = isHeld && (isPanningByButton || (isPressed && IsOverTheMap(Mouse.Position)));
        lastMouse = Mouse.Position;
    }

    protected override void OnDisable() => isPanningByButton = false;

    bool IsOverTheMap(Vector2 pixel) => Pointers.NodeAt(pixel) == Object;

    void Pinch(Touch first, Touch second)
    {
        Tools.Interrupt();
        twoTouchOccurred = true;
        float distance = Vector2.Distance(first.Position, second.Position);
        if (previousPinchDistance > 0 && distance > 0)
        {
            camera.Zoom(previousPinchDistance / distance, (first.Position + second.Position) / 2);
            camera.Pan((first.Delta + second.Delta) / 2);
        }
        previousPinchDistance = distance;
    }
}
