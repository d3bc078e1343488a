namespace Thornveil;

/// <summary>These travel in messages.</summary>
public enum CastMoment : byte { Start = 1, StartLooping, StartAt, MoveGlow, Fire, Beam, Impact, Complete, Stop, StopSound }

/// <summary>What is to be seen and heard of a spell now. The effects and the sound are those of its row.</summary>
public readonly record struct CastCue(
    CastMoment Moment, int MagicId = 0, Vector2 Place = default, float Angle = 0, Vector2 End = default, float Seconds = 0);
