using Engine.Animation;
using Engine.Resources;
using Engine.Scene;

namespace CheckContent;

/// <summary>Whatever can stand in a world has a look and a body, found the way the running game finds them.</summary>
sealed class TemplateRules : IRules
{
    public void Check(Inspection content)
    {
        // Tables that cannot be read keep the game from starting; the other rules name all their faults.
        if (UnitManager.Current is not { } units) return;

        content.ForEach<TileData>((tile, row) => content.Load("ground/looks.xml", () =>
        {
            content.Require(!tile.HaveEcsObject || CellLooks.FindTile(tile.Type, tile.State) is not null, row["haveEcsObject"],
                "it has no look in ground/looks.xml");
            if (tile.HaveGameObject)
                RequireTemplate(content, row["haveGameObject"],
                    TileViewTemplates.Folder + TileViewTemplates.NameOf(tile.Type, tile.State));
        }));
        content.ForEach<WallData>((wall, row) =>
            content.Require(CellLooks.FindWall(wall.Type, 0) is not null, row["type"], "it has no look in ground/looks.xml"));

        foreach (string table in new[] { "PlayerData", "CreatureData", "BulletData" })
            content.ForEachRow(table, row =>
            {
                var name = row["prefabUrl"];
                var body = units.BodyOf(name.Text);
                content.Require(body is not null, name, "is not in UnitBodyData");
                // A shot without a picture is drawn by its effects alone.
                if (table != "BulletData" || body is { Picture: not "" })
                    RequireTemplate(content, name, UnitFigureTemplates.Folder + name.Text);
            });
    }

    /// <summary>Making a template loads its plain pictures; those of a figure are only looked for when it is drawn.</summary>
    static void RequireTemplate(Inspection content, TableCell cell, string path) => content.Load(path, () =>
    {
        var template = Assets.Find<SceneObject>(path);
        content.Require(template is not null, cell, $"there is no template \"{path}\"");
        foreach (var figure in template?.AllInChildren<FigureRenderer>() ?? [])
        {
            var painter = new FigurePainter(new(figure.Rig), figure.Key);
            foreach (string picture in figure.Rig.Slots.Select(slot => slot.Picture).OfType<string>())
                content.Require(painter.HasPicture(picture), cell, $"{figure.Rig.Name} lacks the picture \"{picture}\"");
        }
    });
}
