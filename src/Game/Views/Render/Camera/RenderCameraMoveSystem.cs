namespace ThornveilRenderCameraSystem;

/// <summary>Keeps the local player in the lower half of the picture, and the picture inside the world.</summary>
[In<PictureGroup>]
public sealed class RenderCameraMoveSystem : EntitySystem
{
    /// <summary>Of the picture's height: there is more to see above the ground than in it.</summary>
    const float LookUp = 0.25f;

    [Gate] readonly Query cameras = new Query().All<Position, RenderCameraMoveSpeedComponent>();
    readonly Query localPlayers = LocalPlayer.DeadOrAlive();

    public static Vector2 CenterFor(Vector2 player, Vector2 frustum, Vector2 world) => new(
        KeepInside(player.X, frustum.X / 2, world.X),
        KeepInside(player.Y + frustum.Y * LookUp, frustum.Y / 2, world.Y));

    protected override void OnUpdate()
    {
        if (!localPlayers.TryFirst(out var player) || !cameras.TryFirst(out var camera)) return;
        var world = new Vector2(TileManager.Instance.Width, TileManager.Instance.Height);
        Entities.Get<Position>(camera).XY =
            CenterFor(Entities.Get<Position>(player).XY, RenderManager.Instance.CameraFrustumSize, world);
    }

    /// <summary>In a world smaller than the picture, the lower edge wins.</summary>
    static float KeepInside(float center, float half, float size) => center < half ? half : Math.Min(center, size - half);
}
