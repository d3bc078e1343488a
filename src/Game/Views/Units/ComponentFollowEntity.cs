using Engine.Scene;

namespace Thornveil;

/// <summary>
/// Ties a scene object to an entity and copies, every frame, what is to be seen of it. This one copies its place.
/// </summary>
public class ComponentFollowEntity : Behaviour
{
    [NotCopied]
    public Entity Entity
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            OnEntityChanged();
        }
    }

    protected static EntityManager Entities => World.Default!.Entities;

    /// <summary>False, and the view stays where it is, when the entity is gone or has no real place.</summary>
    public bool UpdatePos()
    {
        if (!Entities.TryGet(Entity, out Position place) || !float.IsFinite(place.Value.LengthSquared())) return false;
        Object.LocalPosition = place.Value;
        return true;
    }

    /// <summary>Puts the view into its resting pose.</summary>
    public virtual void ResetAnima() { }

    /// <summary>The entity has come into view, where nobody has seen it begin what it is at.</summary>
    public virtual void Appear()
    {
        ResetAnima();
        OnUpdate();
    }

    /// <summary>The place to wipe what the last entity left on a pooled view. The new one may be none.</summary>
    protected virtual void OnEntityChanged() { }

    /// <summary>Copies all else, in the frames in which the entity has a place.</summary>
    protected virtual void Show() { }

    /// <summary>In the frames in which it has none.</summary>
    protected virtual void OnMissing() { }

    protected override void OnUpdate()
    {
        if (UpdatePos()) Show();
        else OnMissing();
    }
}

/// <summary>A bullet's picture points the way it flies.</summary>
public sealed class BulletComponentFollowEntity : ComponentFollowEntity
{
    protected override void Show() => Object.LocalRotation = Entities.GetOrDefault<Rotation>(Entity).Degrees;
}
