using Engine.Scene;

namespace Thornveil;

/// <summary>Has the <see cref="MapPicture"/> of its node show the player's surroundings for as long as it is seen.</summary>
public sealed class HudMiniMap : Behaviour
{
    MiniMapSystem? system;

    protected override void OnEnable()
    {
        system = World.Default!.GetSystem<MiniMapSystem>();
        system.Refreshed += Show;
        system.RefreshNow();
    }

    protected override void OnDisable() => system?.Refreshed -= Show;

    void Show(Vector2 player)
    {
        var picture = Object.Get<MapPicture>()!;
        picture.Show(system!.Window, system.WindowColors);
        picture.ShowPlayer(player);
    }
}
