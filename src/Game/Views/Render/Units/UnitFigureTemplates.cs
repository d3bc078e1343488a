using Engine.Animation;
using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil;

/// <summary>The view templates of the player and of all creatures: "PF_Creature_GiantFrog" plays the rig GiantFrog.</summary>
public static class UnitFigureTemplates
{
    public const string Folder = "Thornveil/ABResources/Unit/GameObject/", PlayerPath = Folder + Player;

    /// <summary>Units can be told from the wall of a dark cave.</summary>
    public const DrawStage Stages = DrawStage.Matter | DrawStage.OwnLight;

    const string Player = "PF_Player", Creature = "PF_Creature_";

    static readonly Material Material = new("unit");

    public static void Register() => Assets.Provide(Folder, name => name switch
    {
        Player => MakePlayer(),
        _ when name.StartsWith(Creature) && Rigs.Content.Find(name[Creature.Length..]) is { } rig => MakeCreature(name, rig),
        _ => null,
    });

    static SceneObject MakePlayer()
    {
        var template = Make<PlayerSurfaceController>(Player, Rigs.Content["Player"]);
        template.Add(new TimelinePlayer { Asset = Timeline.Find("player-die"), Unscaled = false });
        ResFacade.Instantiate("UI/DialogGrid", template);
        return template;
    }

    static SceneObject MakeCreature(string name, Rig rig) => rig.Name switch
    {
        "Ghoul" or "GiantGhoul" => Make<GhoulSurfaceController>(name, rig),
        "Skeleton" or "GiantSkeleton" => Make<SkeletonSurfaceController>(name, rig),
        "SkeletonArcher" => Make<SkeletonArcherSurfaceController>(name, rig),
        "OnionMonster" => Make<OnionMonsterSurfaceController>(name, rig),
        "TreeSpirit" => Make<TreeSpiritSurfaceController>(name, rig),
        "FortressGuardian" => Make<FortressGuardianSurfaceController>(name, rig),
        "DarkAlpacaRider" => MakeRider(name, rig),
        _ => Make<CreatureSurfaceController>(name, rig),
    };

    static SceneObject MakeRider(string name, Rig rig)
    {
        var template = Make<DarkAlpacaRiderSurfaceController>(name, rig);
        Make<CreatureSurfaceController>(DarkAlpacaRiderSurfaceController.MountName, Rigs.Content["Alpaca"]).SetParent(template);
        return template;
    }

    static SceneObject Make<TView>(string name, Rig rig) where TView : UnitBaseSurfaceController, new()
    {
        var template = SceneObject.CreateTemplate(name);
        template.Add<TView>();
        new SceneObject("figure", template) { Layer = RenderLayers.Creature }
            .Add(new FigureRenderer { Rig = rig, Material = Material, MatchesGait = true, Stages = Stages });
        return template;
    }
}
