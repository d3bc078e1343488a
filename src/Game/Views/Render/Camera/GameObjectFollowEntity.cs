using Engine.Scene;

namespace Thornveil;

/// <summary>Keeps its object where an entity of the default world is.</summary>
public sealed class GameObjectFollowEntity : Behaviour
{
    public Entity Entity { get; set; }

    protected override void OnUpdate()
    {
        if (World.Default is { } world && world.Entities.TryGet(Entity, out Position position))
            Object.LocalPosition = position.Value;
    }
}
