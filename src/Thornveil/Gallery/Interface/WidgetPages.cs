using Engine.Animation;
using Engine.Graphics;
using Engine.Input;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Vesk.Utils;

namespace Thornveil.Gallery;

/// <summary>Each widget of the toolkit and each style of text, alive: they can be pressed, dragged and written in.</summary>
sealed class WidgetPages : IPages
{
    public IEnumerable<Page> All =>
    [
        FromSkin("text/styles"), FromSkin("text/rich"), FromSkin("text/alignment"), new("text/world", ShowWorldText),
        FromSkin("widgets/images"), FromSkin("widgets/masks"), FromSkin("widgets/layout"),
        FromSkin("widgets/controls", UseControls), FromSkin("widgets/figures", DressFigures),
        new("widgets/camera-blur", root =>
        {
            ShowWorldText(root);
            Camera.Main!.Object.Add<RapidBlurEffect>();
        }),
        new("widgets/blurred-copy", _ => ShowBlurredCopy()),
        FromSkin("widgets/scrolling", page => page.GetInChildren<ScrollRect>()!.NormalizedPosition = new(0, 0.5f)),
        FromSkin("widgets/list", page => page.Add<ScrollViewTester>()) with { Seconds = 0.1f },
        FromSkin("widgets/drag-grid", page => page.Add<DragGridTester>().Add()) with { Seconds = 3.5f },
    ];

    static Page FromSkin(string name, Action<SceneObject>? prepare = null) => new(name, _ =>
    {
        var page = ResFacade.Instantiate($"{Theme.Folder}gallery/{name}", Startup.CreateCanvas().Object)!;
        Layout.Update(page);
        prepare?.Invoke(page);
    });

    static void ShowBlurredCopy()
    {
        var image = new SceneObject("copy", Startup.CreateCanvas().Object).Add<TextureImage>();
        image.Object.Box().SetSize(512, 512);
        image.Texture = RapidBlurUtils.Render(Assets.Load<Texture>("ground/fortress-brick")!);
    }

    static void UseControls(SceneObject page)
    {
        page.GetInChildren<Slider>()!.Value = 0.7f;
        page.FindDeep("fill")!.Get<Image>()!.ShowColorFlash();
        page.FindDeep("Secret")!.Get<InputField>()!.Text = "lantern";
        page.FindDeep("Name")!.Get<InputField>()!.Activate();
        InputFeed.Type("守灯人 No.7 ");
        InputFeed.Compose("xiao ming");
    }

    static void DressFigures(SceneObject page)
    {
        var auburn = Dye.FromTones(Color.Parse("#2A1830"), Color.Parse("#B5502E"), Color.Parse("#FBEFD2"));
        foreach (var image in page.AllInChildren<FigureImage>())
        {
            image.Figure.Clock.Play(0, "Walk");
            foreach (var slot in image.Rig.Slots.Where(slot => slot.Name.Contains("hair", StringComparison.OrdinalIgnoreCase)))
                image.Painter.SetDye(slot.Name, auburn);
        }
    }

    static void ShowWorldText(SceneObject root)
    {
        foreach (var (index, size) in new[] { 0.25f, 0.4f, 0.7f, 1.2f }.Index())
            new SceneObject("Words", root) { LocalPosition = new(0, 4 - index * 1.2f, 0), LocalRotation = index * 2 }
                .Add(new WorldText
                { Text = "-128 暴击", FontSize = size, Bold = true, Outline = new(size / 8, Color.Parse("#2A1830")) });

        foreach (var (index, skin) in new[] { "creatureHpBar", "creatureOxygenBar", "digCursor", "digProgress" }.Index())
        {
            var shown = ResFacade.Instantiate($"UI/{skin}", root)!;
            shown.LocalPosition = new(index * 3 - 4.5f, -3, 0);
            shown.GetInChildren<Label>()?.Text = "史莱姆";
        }
    }
}
