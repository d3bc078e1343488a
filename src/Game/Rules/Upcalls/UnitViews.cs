using Engine.Scene;

namespace Thornveil;

/// <summary>Where the scene objects that show units come from, and go back to.</summary>
public interface IUnitViewPool
{
    /// <summary>Dressed and in place, but inactive; null when there is no template.</summary>
    SceneObject? Take(int prefabIndex, Entity unit);

    void Return(int prefabIndex, SceneObject view);

    /// <summary>Makes views in advance until there are this many, counting those that are taken.</summary>
    void Reserve(int prefabIndex, int count, int taken);
}

/// <summary>All that the rules ever tell or ask a player's figure. They have an answer without one, too.</summary>
public interface IPlayerView
{
    /// <summary>Where a shot leaves the weapon.</summary>
    SceneObject? WeaponTip { get; }

    /// <summary>It tells whether the hand is still busy with the last bite.</summary>
    PlayerFigure.AnimationType BackHandAnimation { get; }

    /// <summary>What that hand holds.</summary>
    ItemData HoldingItemData { get; }

    void Consume(int itemId);

    void ShowItemFullDialog();
}
