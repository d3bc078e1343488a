using Engine.Graphics;
using Engine.Time;
using static Thornveil.PlayerFigure;

namespace Thornveil;

// Body, hair and face.
public sealed partial class PlayerSurfaceController
{
    const float BlinkLength = 0.2f, ShortestLook = 2, LongestLook = 5;

    /// <summary>A poisoned face comes and goes by this much a second.</summary>
    const float SicknessRate = 0.5f;

    static readonly string[] HairSlots = ["Hair", "Hair_Shadow", "Tail_F4_F", "Tail_F4_B", "Tail_F5_F", "Tail_F5_B"];

    float blinkTimer = LongestLook, sickness;
    string openEyes = "", iris = "";

    public GenderType Gender { get; set => Redress(ref field, value); }
    public HairstyleType Hairstyle { get; set => Redress(ref field, value); } = HairstyleType.M_1;
    public HairColorType HairColor { get; set => Redress(ref field, value); }
    public EyeColorType EyeColor { get; set => Redress(ref field, value); }

    /// <summary>Headgear hides the tails, and the hair above its brim.</summary>
    public bool ClipHair => Hat.ClipHair || Cloth.ClipHair || Shoes.ClipHair || Accessory.ClipHair;

    void Redress<T>(ref T current, T value)
    {
        if (EqualityComparer<T>.Default.Equals(current, value)) return;
        current = value;
        Dress();
    }

    /// <summary>
    /// All that is worn follows from the looks and the four pieces, so nothing of an earlier outfit can stay behind.
    /// </summary>
    void Dress()
    {
        string naked = Gender == GenderType.F ? "Naked F" : "Naked";
        Outfit["Body"] = $"Body/{naked}";
        Outfit["Arm_Front"] = Outfit["Arm_Back"] = $"Arm/{naked}";
        Outfit["Leg_Front"] = Outfit["Leg_Back"] = $"Leg/{naked}";
        Outfit["Hat"] = Outfit["Shoe_Front"] = Outfit["Shoe_Back"] = Outfit["Accessory"] = null;
        foreach (var piece in (ReadOnlySpan<EquipmentData>)[Hat, Cloth, Shoes, Accessory])
            foreach (var (slot, folder) in piece.SpineSlotPaths.Zip(piece.SpineImagePaths)) Outfit[slot] = folder + piece.Name;

        DoHair();
        openEyes = $"Eye/Default_{Gender}";
        iris = $"Eye/{EyeColor}";
        Outfit["Face"] = "Head/Face_Poisoned";
        ShowEyes();
    }

    void DoHair()
    {
        Outfit["Hair"] = $"Head/{Hairstyle}";
        Outfit["Hair_Shadow"] = $"Head/{Hairstyle}_S";
        Outfit["Hair_Clipping"] = ClipHair ? "Hair_Clipping" : null;
        foreach (string side in (ReadOnlySpan<string>)["F", "B"])
        {
            Outfit[$"Tail_F4_{side}"] = Hairstyle == HairstyleType.F_4 && !ClipHair ? $"Tail/F_4_{side}" : null;
            Outfit[$"Tail_F5_{side}"] = Hairstyle == HairstyleType.F_5 && !ClipHair ? $"Tail/F_5_{side}" : null;
        }
        var dye = Dye.FromPicture(Renderer.Rig.PathOf($"Gradient/{HairColor}"));
        foreach (string slot in HairSlots) Renderer.Painter.SetDye(slot, dye);
    }

    void UpdateFace()
    {
        blinkTimer -= Clock.Delta;
        if (blinkTimer < -BlinkLength) blinkTimer = Chance.Shared.NextFloat(ShortestLook, LongestLook);
        ShowEyes();

        ShowSickness(Clock.Delta);
    }

    void ShowSickness(float seconds)
    {
        sickness = Scalar.MoveTowards(sickness, Poisoned ? 1 : 0, SicknessRate * seconds);
        Outfit.SetAlpha("Face", sickness);
    }

    void ShowEyes()
    {
        bool suffers = Poisoned || ActAnimation is AnimationType.Vomit or AnimationType.Injure_Front or AnimationType.Injure_Back;
        string? shut = LoopAnimation switch
        {
            AnimationType.Die => "Eye/Die",
            AnimationType.Interaction_Bed => "Eye/Closed",
            _ when suffers => "Eye/Injure",
            _ => blinkTimer < 0 ? "Eye/Closed" : null,
        };
        Outfit["Eye"] = shut ?? openEyes;
        Outfit["Eye_Color"] = shut is null ? iris : null;
    }
}
