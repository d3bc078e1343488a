using System.Diagnostics.CodeAnalysis;

namespace Thornveil.MapEditor;

/// <summary>The editor runs the game's tile systems in an entity world of its own; here they learn which they are in.</summary>
public static class WorldTileContextResolver
{
    [ResetWithGame] static readonly Dictionary<World, TileManager> editorWorlds = [];

    public static void Register(World editorWorld, TileManager tileManager) => editorWorlds[editorWorld] = tileManager;

    public static void Unregister(World editorWorld) => editorWorlds.Remove(editorWorld);

    public static bool IsEditorWorld(World? world) => world is not null && editorWorlds.ContainsKey(world);

    public static bool TryGetTileManager(World? world, [NotNullWhen(true)] out TileManager? tileManager)
    {
        tileManager = null;
        if (world is not { IsCreated: true }) return false;
        if (!editorWorlds.TryGetValue(world, out tileManager) && world == World.Default) tileManager = TileManager.OfGame;
        return tileManager is not null;
    }
}
