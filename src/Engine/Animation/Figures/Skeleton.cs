using Engine.Time;

namespace Engine.Animation;

/// <summary>Where the bones of one figure are: posed, turned by the game, lagging behind, and set on the floor.</summary>
public sealed class Skeleton(Rig rig)
{
    /// <summary>Springs always move in steps of this length, so that they swing alike at every frame rate.</summary>
    const float Step = Clock.FixedStep;

    const float StepSlack = 1e-5f;

    /// <summary>Cosine and sine of the 75 degrees that a lagging bone may be off.</summary>
    static readonly Vector2 MaxLag = new(0.258819f, 0.965926f);

    readonly Matrix3x2[] places = new Matrix3x2[rig.Bones.Length];
    readonly (float Degrees, float Level)[] aims = new (float, float)[rig.Bones.Length];
    readonly (Vector2 Tip, Vector2 Speed)[] springs = new (Vector2, Vector2)[rig.Bones.Length];
    readonly Pose pose = new(rig.Bones.Length);
    float unstepped;
    bool isSwinging;

    /// <summary>Of the whole figure, in pixels a second with x forward: the still air holds lagging bones back.</summary>
    public Vector2 Velocity { get; set; }

    /// <summary>From the bone's own space to the figure's.</summary>
    public ref readonly Matrix3x2 this[int bone] => ref places[bone];

    /// <summary>Turns a bone by this many degrees on top of all clips, until told otherwise.</summary>
    /// <param name="level">At 1 the degrees count from straight ahead, however its parents lean; at 0 it leans with them.</param>
    public void Aim(int bone, float degrees, float level = 0) => aims[bone] = (degrees, level);

    /// <summary>Lagging bones start where stiff ones would be: for a figure that appears, or leaps far.</summary>
    public void Settle() => isSwinging = false;

    internal void Follow(ClipClock clock, float seconds)
    {
        pose.Mix(clock);
        unstepped += seconds;
        do
        {
            bool steps = unstepped >= Step - StepSlack;
            if (steps) unstepped -= Step;
            Place(steps);
        }
        while (unstepped >= Step - StepSlack);
        SetOnFloor(FloorWeight(clock));
    }

    void Place(bool steps)
    {
        var bones = rig.Bones;
        for (int i = 0; i < bones.Length; i++)
        {
            var bone = bones[i];
            var size = bone.Size * pose[i, Channel.Size];
            var joint = bone.Joint + pose[i, Channel.Move];
            float turn = bone.Turn + pose[i, Channel.Turn].X + aims[i].Degrees;
            if (aims[i].Level > 0) turn -= aims[i].Level * TurnOf(places[bone.Parent]);
            var (sin, cos) = turn == 0 ? (0, 1) : MathF.SinCos(float.DegreesToRadians(turn));
            var local = new Matrix3x2(size.X * cos, size.X * sin, size.Y * -sin, size.Y * cos, joint.X, joint.Y);
            places[i] = bone.Parent == Bone.None ? local * rig.Scale : local * places[bone.Parent];
            if (bone.Stiffness > 0) Lag(bone, ref places[i], ref springs[i], steps);
        }
        isSwinging = true;
    }

    static float TurnOf(in Matrix3x2 place) => float.RadiansToDegrees(MathF.Atan2(place.M12, place.M11));

    /// <summary>The tip is a small weight on a spring that wants to be where a stiff bone would have it.</summary>
    void Lag(Bone bone, ref Matrix3x2 place, ref (Vector2 Tip, Vector2 Speed) spring, bool steps)
    {
        Vector2 joint = place.Translation, goal = Vector2.Transform(bone.Tip, place);
        if (!isSwinging) spring = (goal, Vector2.Zero);
        if (steps)
        {
            spring.Speed += (bone.Stiffness * (goal - spring.Tip) - bone.Damping * (spring.Speed + Velocity)) * Step;
            spring.Tip += spring.Speed * Step;
        }

        Vector2 stiff = goal - joint, lagging = spring.Tip - joint;
        var turn = new Vector2(Vector2.Dot(stiff, lagging), stiff.X * lagging.Y - stiff.Y * lagging.X);
        if (turn.LengthSquared() == 0) return;
        turn = Vector2.Normalize(turn);
        if (turn.X < MaxLag.X) turn = new(MaxLag.X, MathF.CopySign(MaxLag.Y, turn.Y));
        place *= new Matrix3x2(turn.X, turn.Y, -turn.Y, turn.X, 0, 0);
        place.Translation = joint;
    }

    static float FloorWeight(ClipClock clock)
    {
        if (clock[0] is not { } entry) return 0;
        float before = clock.Leaving(0)?.Clip.OnFloor == true ? 1 : 0;
        float after = entry.Clip.OnFloor ? 1 : 0;
        return float.Lerp(before, after, entry.Presence);
    }

    /// <summary>The floor is at the height of the first bone.</summary>
    void SetOnFloor(float weight)
    {
        if (weight == 0 || LowestSole() is not { } sole) return;
        float lift = (places[0].M32 - sole.Place.Y) * weight;
        foreach (ref var place in places.AsSpan()) place.M32 += lift;
    }

    /// <summary>Which sole stands lowest, counted through the rig, and where.</summary>
    internal (int Number, Vector2 Place)? LowestSole()
    {
        (int Number, Vector2 Place)? lowest = null;
        for (int bone = 0, number = 0; bone < places.Length; bone++)
            foreach (var sole in rig.Bones[bone].Soles)
            {
                var place = Vector2.Transform(sole, places[bone]);
                if (lowest is null || place.Y < lowest.Value.Place.Y) lowest = (number, place);
                number++;
            }
        return lowest;
    }
}
