using Engine.Interface;

namespace Thornveil;

/// <summary>
/// A character on the canvas, with his feet on the lower edge of the node. Behind it stands the very view that shows a player in
/// the world, unseen by any camera: so he is dressed, blinks and fidgets here exactly as he will there.
/// </summary>
public sealed class RoleSurfaceController : Graphic
{
    const float UnitsACell = 94;

    /// <summary>For any pose other than standing about.</summary>
    public PlayerSurfaceController Actor => field ??= MakeActor();

    /// <summary>What a damaged record says and no character can have is replaced by the first choice.</summary>
    public void Show(RoleInfomation role)
    {
        Actor.Gender = OrFirst(role.genderType);
        Actor.Hairstyle = HairstyleOf(role);
        Actor.HairColor = OrFirst(role.hairColorType);
        Actor.EyeColor = OrFirst(role.eyeColorType);
        Actor.Hat = Piece(role.hat);
        Actor.Cloth = Piece(role.cloth);
        Actor.Shoes = Piece(role.shoes);
        Actor.Accessory = Piece(role.accessory);
    }

    protected override void OnLateUpdate() => Invalidate();

    protected override void Draw(Sketch sketch, Rect area) => Actor.Renderer.Painter.Draw(
        sketch, Matrix3x2.CreateScale(UnitsACell) * Matrix3x2.CreateTranslation(area.Center.X, area.Bottom), Color);

    static T OrFirst<T>(T value) where T : struct, Enum => Enum.IsDefined(value) ? value : default;

    static EquipmentData Piece(int id) => ConfigManager.Instance.GetEquipmentDataByEquipmentId(id);

    static HairstyleType HairstyleOf(RoleInfomation role)
    {
        var style = OrFirst(role.hairstyleType).WearableBy(role.genderType);
        if (style != role.hairstyleType)
            Debug.LogWarning($"角色[{role.characterName}]的发型数据无效({role.hairstyleType:D}), 已自动设置为默认值({style:D})");
        return style;
    }

    PlayerSurfaceController MakeActor()
    {
        var actor = ResFacade.Instantiate(UnitFigureTemplates.PlayerPath, Object)!;
        actor.SetLayer(RenderLayers.Unseen);
        var view = actor.Get<PlayerSurfaceController>()!;
        view.IsUnarmed = true;
        return view;
    }
}
