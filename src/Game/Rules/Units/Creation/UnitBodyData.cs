using Engine.Physics;

namespace Thornveil;

/// <summary>
/// The box of one unit template. Players and creatures stand on their position; items and bullets have it in their middle.
/// </summary>
/// <param name="Picture">Of a bullet that is more than its effects.</param>
public sealed record UnitBodyData(string Template, int Layer, Vector2 Size, string Picture = "")
{
    public Collider Collider =>
        Collider.Box(Layer is UnitLayers.Item or UnitLayers.Bullet ? default : new(0, Size.Y / 2), Size, Layer);

    /// <summary>By template name. The player's size is in his own table.</summary>
    public static Dictionary<string, UnitBodyData> Load()
    {
        var player = ConfigManager.Instance.PlayerData;
        return TableFile.Read(nameof(UnitBodyData), Parse)
            .Append(new(player.PrefabUrl, UnitLayers.Player, player.UnitSize))
            .ToDictionary(body => body.Template);
    }

    static UnitBodyData Parse(TableRow row) =>
        new(row["prefabUrl"].Text, row["layer"].Int(), row["size"].Pair(), row.Optional("picture").Text);
}
