namespace ThornveilRenderCameraComponent;

/// <summary>On the render camera's entity, beside its position: how many columns and rows around it are drawn.</summary>
public record struct RenderCameraSizeComponent(int width, int height) : IComponent
{
    /// <summary>The drawn cells around a camera; all four edges are whole numbers.</summary>
    public readonly Rect WindowAround(Vector2 camera) =>
        new(Round.HalfToEven(camera.X) - width / 2, Round.HalfToEven(camera.Y) - height / 2, width, height);
}

/// <summary>Only the game's own camera has it; that of the map editor does not follow anybody.</summary>
public record struct RenderCameraMoveSpeedComponent(float speed) : IComponent;
