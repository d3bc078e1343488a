using System.Xml.Linq;
using Engine.Interface;
using Engine.Resources;
using Engine.Scene;
using Engine.Storage;
using Thornveil.Platform;

namespace Thornveil.Tests;

/// <summary>The title, worked with the mouse. It can be made into another publisher's build before anybody signs in.</summary>
public abstract class TitleFixture : GameFixture
{
    protected TitleFixture() => Frames(2);

    protected static bool IsShown<TView>() where TView : ViewBase => Views.GetActiveView<TView>() is not null;

    /// <summary>By its path below the skin, or by its name anywhere in it.</summary>
    protected static SceneObject Node<TView>(string path) where TView : ViewBase
    {
        var skin = Assert.IsType<TView>(Views.GetActiveView<TView>()).skin;
        return skin.Find(path) ?? skin.FindDeep(path)!;
    }

    protected static string TextOf<TView>(string path) where TView : ViewBase => Node<TView>(path).Get<Label>()!.Text;

    protected static void Click<TView>(string path) where TView : ViewBase => HudFixture.Click(Node<TView>(path));

    protected static void Write<TView>(string path, string text) where TView : ViewBase =>
        Node<TView>(path).Get<InputField>()!.Text = text;

    protected static void SignIn()
    {
        Click<PanelLogin>("[CLK]mark");
        Click<PanelLogin>("[CLK]BtnLogin");
    }

    /// <summary>Lets frames pass while another thread or a server takes its time.</summary>
    protected static void Await(Func<bool> happened) =>
        FramesUntil(() => SpinWait.SpinUntil(happened, millisecondsTimeout: 2), maxFrames: 15_000);

    /// <summary>Waits for the one answer of an operation, which must come on this thread.</summary>
    protected static PlatformResult AnswerTo(Action<ResultCallback> operation)
    {
        var answers = new List<(PlatformResult Result, Thread Thread)>();
        operation(result => answers.Add((result, Thread.CurrentThread)));
        Await(() => answers.Count > 0);
        Frames(3);
        Assert.Same(Thread.CurrentThread, Assert.Single(answers).Thread);
        return answers[0].Result;
    }

    protected static void Ship<T>(string path, T? resource) where T : class
    {
        string place = $"build/{Guid.NewGuid()}";
        Assets.Provide(place, _ => resource);
        Assets.Redirect(path, place);
        Assets.Unload<T>(path);
    }

    protected static void ShipCredentials(params (string Name, string Value)[] values) => Ship(
        PlatformChannelCredentials.ResourcesPath,
        new XDocument(new XElement("credentials", values.Select(value => new XElement(value.Name, value.Value)))));

    /// <summary>Starts the login panel again with this adapter.</summary>
    protected static void UseAdapter<TAdapter>() where TAdapter : SDKInteractive
    {
        Views.DestroyView(nameof(PanelLogin));
        SDKInteractive.Current!.DestroyNow();
        Ship(SDKInteractive.ResourcesPath, typeof(TAdapter).Name);
        Views.ShowView<PanelLogin>();
        Frames(2);
    }

    /// <summary>Neither the log nor any file of the data folder.</summary>
    protected void AssertNothingTells(params string[] secrets)
    {
        Preferences.Flush();
        Frames();
        var files = Directory.GetFiles(DataFolder.Root, "*", SearchOption.AllDirectories)
            .Where(file => new FileInfo(file).Length > 0);
        string told = string.Join('\n', [.. Complaints, .. files.Select(File.ReadAllText)]);
        Assert.All(secrets, secret => Assert.DoesNotContain(secret, told));
        Assert.All(secrets, secret => Assert.DoesNotContain(Uri.EscapeDataString(secret), told));
    }
}
