using Engine.Graphics;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil;

/// <summary>The view templates of the units that are a single picture: dropped piles, and bullets that have one.</summary>
public static class UnitSpriteTemplates
{
    public static void Register() => Assets.Provide(UnitFigureTemplates.Folder, name => UnitManager.Current?.BodyOf(name) switch
    {
        { Layer: UnitLayers.Item } pile => Make(name, new() { Size = pile.Size }),
        { Picture: not "" } shot => Make(name, new() { Sprite = Sprite.Load(shot.Picture) }),
        _ => null,
    });

    static SceneObject Make(string name, SpriteRenderer picture)
    {
        var template = SceneObject.CreateTemplate(name);
        template.Layer = RenderLayers.Creature;
        picture.Stages = UnitFigureTemplates.Stages;
        template.Add(picture);
        return template;
    }
}
