using System.Xml.Linq;
using Engine.Input;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;

namespace Thornveil.Gallery;

/// <summary>Each widget of the toolkit and each style of text, alive: they can be pressed, dragged and written in.</summary>
sealed class WidgetPages : IPages
{
    const string Both = "守灯人的手账 Thornveil 0123456789";
    const string Long = "天黑之前，先砍几棵树（三棵就够），搭一间“有门有灯”的小屋。Then wait for the first stars to come out.";

    public IEnumerable<Page> All =>
    [
        OnPaper("text/styles", "字样", $"<grid cell='420,44' gap='8'>{string.Concat(StyleNames.Select(StyleRow))}</grid>"),
        OnPaper("text/rich", "花样", $"""
            <text font='20'>&lt;b>粗 bold&lt;/b> &lt;i>斜 italic&lt;/i> &lt;color=#B4453A>红 &lt;size=32>大 big&lt;/size>&lt;/color> &lt;size=13>小&lt;/size> 1 &lt; 2 &lt;unknown></text>
            <text font='20'>捡到 &lt;quad name=items/apple size=28 width=1/> 苹果，去 &lt;a href=forum>论坛&lt;/a> 说说</text>
            <text font='28 bold' color='cream' outline='3'>描边 {Both}</text>
            <text font='28 bold' color='gold' shadow='2 ink 70%'>影子 {Both}</text>
            <text font='40 bold' color='white' outline='3' gradient='cream #F2602C'>渐变 {Both}</text>
            <text font='20' spacing='8'>字距 {Both}</text>
            <row gap='16'>{Each(["140", "260", "400"], width => $"<text size='{width},*' style='body' align='top'>{Long}</text>")}</row>
            """),
        OnPaper("text/alignment", "对齐", $"<grid cell='280,170' gap='12'>{Each(["top", "middle", "bottom"], y => Each(["left", "center", "right"], x =>
            $"<image sprite='inlay'><text at='fill' inset='8' style='body' align='{x} {y}'>{x} {y}\\n第二行</text></image>"))}</grid>"),
        new("text/world", ShowWorldText),
        OnPaper("widgets/images", "图", $"""
            <row gap='24'>{Each(["24,24", "60,60", "200,60", "60,100"], size => $"<image sprite='slot' size='{size}'/>")}
              <image sprite='item/apple' size='120,60'/><image sprite='item/apple' size='120,60' fit='yes'/>
              <image sprite='item/apple' grey='yes'/><image color='lacquer' size='60,60' turn='20'/></row>
            {Each(["left", "bottom", "round"], from => $"<row gap='24'>{Each(["0.1", "0.25", "0.4", "0.6", "0.9", "1"], share =>
                $"<image sprite='{(from == "left" ? "button-blue" : "round-blue")}' size='96,80' fill='{share}' from='{from}'/>")}</row>")}
            """),
        OnPaper("widgets/masks", "遮罩", $"""
            <row gap='24'>{Each(["box", "round"], shape =>
                $"<node size='200,160' mask='{shape}'><image size='320,320' sprite='round-blue'/><text size='300,*' style='title'>{Long}</text></node>")}
              <image size='160,160' sprite='item/apple' mask='picture'><image at='fill' color='ink 60%' fill='0.6' from='round'/></image></row>
            <row gap='24'>{Each(["1", "0.7", "0.4", "0.1"], alpha => $"<button text='浓淡 {alpha}' alpha='{alpha}'/>")}</row>
            """),
        OnPaper("widgets/controls", "按钮", $"""
            <row gap='16'>{Each(["green", "ochre", "blue", "red", "grey"], tone => $"<button text='按一下' tone='{tone}'/>")}</row>
            <row gap='16' align='left middle'><quiet text='少用'/><tab text='这页' on='yes'/><tab text='那页'/><round icon='map' label='地图'/><disc icon='gear'/></row>
            <slider name='Slider'/><stepper label='画质' value='高' size='360,48'/><bar/>
            <input hint='大家怎么叫你？' size='360,48'/><input name='Name' size='360,48'/><input name='Secret' kind='password' size='360,48'/>
            """, page =>
        {
            page.FindDeep("Slider")!.Get<Slider>()!.Value = 0.7f;
            page.FindDeep("Secret")!.Get<InputField>()!.Text = "lantern";
            page.FindDeep("Name")!.Get<InputField>()!.Activate();
            InputFeed.Type("守灯人 No.7 ");
            InputFeed.Compose("xiao ming");
        }),
        OnPaper("widgets/layout", "排列", $"""
            {Each(["left", "center", "right"], x => $"<row sprite='inlay' pad='8' gap='8' align='{x} middle'><tab text='一'/><slot/><tab text='二'/></row>")}
            <row sprite='inlay' pad='8' gap='8'><tab text='不长'/><tab text='一份' grow='1'/><tab text='两份' grow='2'/></row>
            <row gap='16'>{Each(["across", "down"], order =>
                $"<grid sprite='inlay' pad='8' gap='6' cell='60,40' rows='3' order='{order}'>{Count(11, n => $"<tab text='{n}'/>")}</grid>")}</row>
            """),
        OnPaper("widgets/scrolling", "滚动", $"""
            <image size='400,480' sprite='wood'><ScrollRect content='View/Rows' viewport='View' vertical='yes'/>
              <node name='View' at='fill' inset='8' mask='box'>
                <column name='Rows' at='fill top' gap='4'>{Count(40, n => $"<button text='第 {n} 行' tone='ochre' size='*,51'/>")}</column>
              </node>
            </image>
            """, page => page.GetInChildren<ScrollRect>()!.NormalizedPosition = new(0, 0.5f)),
    ];

    static IEnumerable<string> StyleNames =>
        Assets.Load<XDocument>($"{Theme.Folder}styles")!.Root!.Elements("style").Select(style => style.Attribute("name")!.Value);

    static string StyleRow(string name) =>
        $"<image sprite='{(name.StartsWith("on-") ? "wood" : "inlay")}'><text at='fill' inset='8,2' style='{name}'>{name} 守灯人 Aa 123</text></image>";

    static string Each(string[] values, Func<string, string> write) => string.Concat(values.Select(write));

    static string Count(int count, Func<int, string> write) => string.Concat(Enumerable.Range(1, count).Select(write));

    static Page OnPaper(string name, string title, string column, Action<SceneObject>? prepare = null) => new(name, _ =>
    {
        string skin = $"<skin page='936,680'><frame title='{title}'/><column at='fill' inset='32,72,32,32' gap='16'>{column}</column></skin>";
        var page = SkinFile.Parse(skin, name).Instantiate(Main.CreateCanvas().Object);
        Layout.Update(page);
        prepare?.Invoke(page);
    });

    static void ShowWorldText(SceneObject root)
    {
        foreach (var (index, size) in new[] { 0.25f, 0.4f, 0.7f, 1.2f }.Index())
            new SceneObject("Words", root) { LocalPosition = new(0, 4 - index * 1.2f, 0), LocalRotation = index * 2 }
                .Add(new WorldText { Text = "-128 暴击", FontSize = size, Bold = true, Outline = new(size / 8, Color.Parse("#2A1830")) });

        foreach (var (index, skin) in new[] { "creatureHpBar", "creatureOxygenBar", "digCursor", "digProgress" }.Index())
        {
            var shown = Assets.Load<SceneObject>($"UI/{skin}")!.Instantiate(root);
            shown.LocalPosition = new(index * 3 - 4.5f, -3, 0);
            shown.GetInChildren<Label>()?.Text = "史莱姆";
        }
    }
}
