using static Thornveil.CreatureFigure;

namespace Thornveil;

public sealed class CreatureComponentFollowEntity : FigureFollowEntity<CreatureSurfaceController>
{
    static readonly AnimationType[] RestingLoops = [AnimationType.Idle, AnimationType.Fly, AnimationType.Swim];

    bool isDark;
    int saddleId;

    public override void ResetAnima()
    {
        Surface.ActAnimation = AnimationType.None;
        Surface.ForceLoopAnimation(RestingLoop());
    }

    protected override void OnEntityChanged()
    {
        base.OnEntityChanged();
        Surface.Dress(Entities, Entity);
        ShowTack();
    }

    protected override void Show()
    {
        var figure = Entities.Get<CreatureSpineComponent>(Entity);
        Surface.LoopAnimation = figure.loopAnima;
        Surface.ActAnimation = figure.actAnima;
        ShowBearing(figure.faceLeft, figure.opacity, figure.injured);
        Surface.Follow(Entities, Entity);
        ShowTack();
    }

    AnimationType RestingLoop()
    {
        foreach (var loop in RestingLoops)
            if (Surface.HasAnimation(loop)) return loop;
        return AnimationType.None;
    }

    /// <summary>An alpaca's colour, saddle and stable.</summary>
    void ShowTack()
    {
        Surface.IsPrisoned = Entities.Has<PrisonedInContainerComponent>(Entity);

        bool wasDark = isDark;
        isDark = Entities.Has<DarkAlpacaAppearanceComponent>(Entity);
        if (isDark != wasDark) Surface.SetCreatureSkin(isDark ? "Dark" : "White");

        var mount = Entities.GetOrDefault<MountableCreatureComponent>(Entity);
        int worn = mount.isSaddled == 1 ? mount.saddleId : 0;
        if (worn == saddleId) return;
        saddleId = worn;
        Surface.SetSaddle(worn);
    }
}
