using Engine.Animation;
using Engine.Graphics;
using Engine.Scene;

namespace Thornveil.Tests;

public class EffectPartsTests : GameFixture
{
    static EffectRenderer Flames(SceneObject holder) =>
        holder.Add(new EffectRenderer { Effect = Effects.Content["PF_Fx_Status_Burn"], PlaysAtOnce = false });

    [Fact]
    public void AStaffSmouldersUntilItHasCooled()
    {
        var holder = new SceneObject("staff");
        var flames = Flames(holder);
        var staff = holder.Add(new FXWeaponStaff { overheatInc = 0.17f, overheatFX = flames });
        staff.Use(FXWeapon.UseType.Magic);
        Frames(55);
        Assert.False(flames.Playing.IsStopped);
        Frames(10);
        Assert.True(flames.Playing.IsStopped);
    }

    [Fact]
    public void ATweenStartsFromTheEffectsOwnValue()
    {
        var flames = Flames(new SceneObject("flames"));
        Assert.Null(flames.DOFloat(1, "Unknown", duration: 1));
        flames.DOFloat(5, "Strength", duration: 1)!.Eased(Ease.Linear);
        Frames(30);
        Assert.Equal(3, flames.Playing.NumberOf("Strength")!.Value, 0.1f);
    }

    [Fact]
    public void APooledEffectPlaysTheOneThatItIsSwitchedTo()
    {
        var pooled = Flames(new SceneObject("pooled"));
        Assert.NotNull(pooled.Playing.NumberOf("Strength"));
        pooled.SwitchTo(Effects.Content["Dig"]);
        Assert.NotNull(pooled.Playing.NumberOf("Color"));
    }

    [Fact]
    public void DebrisFliesOutwardsFadesAndGoes()
    {
        var heap = new SceneObject("heap");
        var piece = new SceneObject("piece", heap) { LocalPosition = -Vector3.UnitX }.Add(new SpriteRenderer());
        heap.Add(new FXDebris { lifeTime = 0.5f });
        Frames(60);
        Assert.True(piece.Object.LocalPosition.X < -40);
        Assert.Equal(0.5f, piece.Color.A, 0.05f);
        Frames(35);
        Assert.False(heap.Alive());
    }
}
