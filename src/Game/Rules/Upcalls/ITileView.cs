namespace Thornveil;

/// <summary>All that the rules ever tell or ask the scene object of a tile. A view answers what it has a use for.</summary>
public interface ITileView
{
    /// <summary>Where in the world a player sits or lies on it.</summary>
    Vector3? Seat => null;

    void ChangeShape(byte shape) { }

    void ChangeExtraData(byte[] bytes) { }

    /// <summary>A chest or gate opens, a table works, a bath steams.</summary>
    void ShowInUse(bool isInUse) { }

    /// <summary>A table has materials and works on them.</summary>
    void ShowRunning(bool isRunning) { }

    void ShowWorkDone() { }

    /// <summary>A slime block has thrown somebody back in this direction.</summary>
    void Bounce(Vector2 direction) { }

    /// <summary>A plant shakes and lights up while it is dug. False when the view has no way to show that.</summary>
    bool ShowDigging(bool isDigging) => false;
}
