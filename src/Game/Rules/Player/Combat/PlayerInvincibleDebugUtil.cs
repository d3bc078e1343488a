using Thornveil.Network;

namespace Thornveil;

/// <summary>A debug aid: the invincible player flies, takes no hits and is ignored by creatures.</summary>
public static class PlayerInvincibleDebugUtil
{
    /// <summary>Returns whether he is invincible now.</summary>
    public static bool Toggle(Entity player, EntityManager entities)
    {
        bool enable = !entities.Has<UnitInvincibleComponent>(player);
        Set(player, entities, enable);
        return enable;
    }

    public static void Set(Entity player, EntityManager entities, bool enable)
    {
        if (!entities.Exists(player)) return;
        entities.Mark<UnitInvincibleComponent>(player, enable);
        if (!NetGameManager.HasAuthority) NetGameManager.Instance?.Report(new PlayerReport.Invincible(enable));
    }
}
