using System.Runtime.CompilerServices;
using Engine.Audio;
using Engine.Resources;
using Engine.Scene;
using ThornveilCreatureSystem;

namespace Thornveil;

/// <summary>
/// Reads and makes, behind the loading view, what would otherwise be read or made in the frame that first needs it. What depends
/// on how many units there are is made when they are born: see <see cref="UnitManager.Registered"/>.
/// </summary>
public static class Preloader
{
    static readonly string[] Banners = [nameof(PanelAchievementToast), nameof(PanelEncyclopediaToast)];

    /// <summary>The task ends when the sounds have been read. They stay packed.</summary>
    public static Task Run()
    {
        var sounds = Assets.ReadAhead<SoundFile>(SoundList.Folder);
        foreach (string banner in Banners) Assets.Load<SceneObject>(ResourcePaths.Views + banner);
        World.Default!.Reserve();

        // It goes wherever a creature goes, so any page of the grid may need it.
        World.Default.Entities.Column<TileOccupyComponent>();

        foreach (var type in typeof(Creature).Assembly.GetTypes())
            if (type.Namespace == typeof(Creature).Namespace && !type.ContainsGenericParameters)
                RuntimeHelpers.RunClassConstructor(type.TypeHandle);
        return sounds;
    }

    /// <summary>
    /// Left to itself, the collector would go through all that loading has made in the middle of the first fight. It
    /// leaves in peace what survives twice.
    /// </summary>
    public static void CollectGarbage()
    {
        GC.Collect();
        GC.Collect(generation: 1);
    }
}
