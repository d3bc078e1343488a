namespace Thornveil;

// The numbers are fixed: saves and network messages carry them.
public static class PlayerFigure
{
    /// <summary>The markers in capitals divide the clips among the tracks.</summary>
    public enum AnimationType : byte
    {
        None,
        LOOP_ANIMATION_START, Idle, Walk, Walk_Backward, Run, Brake, Swim, Swim_Forward, Swim_Backward, Die, Air_Up, Air_Down,
        INTERCATION_ANIMATION_START, Interaction_Chair, Interaction_Sofa, Interaction_SingleSofa, Interaction_Toilet,
        Interaction_Bed, INTERCATION_ANIMATION_END,
        ACT_ANIMATION_START, Land, Vomit, Injure_Front, Injure_Back,
        FRONT_HAND_ANIMATION_START, Attack, Magic_Spell_Start, Magic_Spell_End, Magic_Summon_Start, Magic_Summon_End,
        Magic_Summon_End_Launch,
        BACK_HAND_ANIMATION_START, Eat, Drink, Use_Scroll, Throw_Step_1, Throw_Step_2,
    }
}

public enum ArmAction : byte
{
    none, dig, attack, shoot_gather, shoot_wave, shoot_pointTo, magic_summon_start, magic_summon_end, summon,
}

public enum GenderType { M, F }

/// <summary>The two in capitals only mark where a gender's styles begin; nobody wears them.</summary>
public enum HairstyleType
{
    MALE_HAIRSTYLE = 0, M_1, M_2, M_3, M_4, M_5, M_6,
    FEMALE_HAIRSTYLE = 100, F_1, F_2, F_3, F_4, F_5, F_6,
}

public enum HairColorType { Brown, DarkBrown, LightBrown, Golden, Silvery, Black, Red, Orange, White }

public enum EyeColorType { Black, Blue, Brown, Green, Orange, Purple, Red, Violet }
