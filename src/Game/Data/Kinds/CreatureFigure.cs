namespace Thornveil;

public static class CreatureFigure
{
    /// <summary>
    /// The markers in capitals divide the clips among the tracks. Statues and network messages carry the numbers.
    /// </summary>
    public enum AnimationType : byte
    {
        None,
        LOOP_ANIMATION_START, Idle, Idle_2, Walk, Walk_2, Walk_Backward, Run, Brake, Fly, Swim, Accum, Die, Hided, Showed,
        Air_Up, Air_Down, Die_Step_1, Die_Step_2, Attack_Step_1, Attack_Step_2,
        ACT_ANIMATION_START, Show, Hide, Hide_2, Threaten, Eat, Skill_1, Skill_2, Reload, Attack, Attack_2, Attack_3, Attack_4,
        Jump, Land, Switch, Revive, Injure_Front, Injure_Back, Attack_Step_End,
    }
}
