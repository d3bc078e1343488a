namespace Engine.Scene;

// Where an object stands. The plane is x and y; z is depth and simply adds up. A negative scale mirrors.
public sealed partial class SceneObject
{
    Matrix3x2 localToWorld;
    float depth;
    bool isPlacementKnown;

    public Vector3 LocalPosition { get; set => Place(ref field, value); }

    /// <summary>Degrees, counter-clockwise.</summary>
    public float LocalRotation { get; set => Place(ref field, value); }

    public Vector2 LocalScale { get; set => Place(ref field, value); } = Vector2.One;

    public Vector3 Position
    {
        get => new(LocalToWorld.Translation, depth);
        set => LocalPosition = Parent is null ? value : new(Parent.ToLocal(new(value.X, value.Y)), value.Z - Parent.Position.Z);
    }

    public float Rotation
    {
        get => Parent is null ? LocalRotation : Parent.Rotation + Parent.Handedness * LocalRotation;
        set => LocalRotation = Parent is null ? value : (value - Parent.Rotation) * Parent.Handedness;
    }

    /// <summary>The scales multiplied down the tree; exact unless a turned object is also stretched unevenly.</summary>
    public Vector2 Scale
    {
        get => Parent is null ? LocalScale : Parent.Scale * LocalScale;
        set
        {
            var outer = Parent?.Scale ?? Vector2.One;
            if (outer.X != 0 && outer.Y != 0) LocalScale = value / outer;
        }
    }

    public Matrix3x2 LocalToWorld
    {
        get
        {
            if (isPlacementKnown) return localToWorld;
            localToWorld = Matrix3x2.CreateScale(LocalScale);
            if (LocalRotation != 0) localToWorld *= Matrix3x2.CreateRotation(float.DegreesToRadians(LocalRotation));
            localToWorld.Translation = new(LocalPosition.X, LocalPosition.Y);
            if (Parent is not null) localToWorld *= Parent.LocalToWorld;
            depth = LocalPosition.Z + (Parent?.depth ?? 0);
            isPlacementKnown = true;
            return localToWorld;
        }
    }

    /// <summary>−1 in a mirror, where turning goes the other way round.</summary>
    float Handedness => LocalToWorld.GetDeterminant() < 0 ? -1 : 1;

    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, LocalToWorld);

    /// <summary>The origin for an object that is scaled to nothing.</summary>
    public Vector2 ToLocal(Vector2 world) =>
        Matrix3x2.Invert(LocalToWorld, out var inverse) ? Vector2.Transform(world, inverse) : Vector2.Zero;

    void Place<T>(ref T current, T value)
    {
        if (EqualityComparer<T>.Default.Equals(current, value)) return;
        current = value;
        Moved();
    }

    void Moved()
    {
        ForgetPlacement();
        MarkChanged();
        for (int i = 0; i < behaviours.Count; i++) behaviours[i].OnMoved();
    }

    void ForgetPlacement()
    {
        if (!isPlacementKnown) return;
        isPlacementKnown = false;
        foreach (var child in children) child.ForgetPlacement();
    }
}
