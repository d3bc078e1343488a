using Engine.Graphics;
using Engine.Hosting;
using Engine.Input;
using Engine.Resources;
using Engine.Scene;
using Engine.Time;
using Thornveil.Launch;

namespace Thornveil.Gallery;

/// <summary>
/// Shows everything visual by itself, a page at a time. Whoever changes a widget, a figure or an effect looks here first.
/// </summary>
public sealed class GalleryHost(Window window, string dataFolder)
{
    const uint Seed = 1;

    /// <summary>Layouts and first hooks have settled after this many frames.</summary>
    const int SettlingFrames = 2;

    public static void Run(CommandLine line)
    {
        var scratch = Directory.CreateTempSubdirectory("thornveil-");
        try
        {
            var host = new GalleryHost(Launcher.OpenWindow(line), scratch.FullName);
            var pages = host.FindPages(line.Text(Option.Page) ?? "");
            if (line.Text(Option.Shots) is { } folder) pages.ForEach(page => host.Shoot(page, folder));
            else host.Browse(pages);
        }
        finally
        {
            App.Stop();
            scratch.Delete(recursive: true);
        }
    }

    List<Page> FindPages(string beginning)
    {
        Restart(isForPicture: true);
        var pages = TypeRegistry.CreateAll<IPages>(typeof(IPages).Assembly).SelectMany(subject => subject.All)
            .Where(page => page.Name.StartsWith(beginning, StringComparison.OrdinalIgnoreCase)).ToList();
        return pages.Count > 0 ? pages : throw new StartException($"No page of the gallery begins with \"{beginning}\".");
    }

    void Browse(List<Page> pages)
    {
        var limiter = new FrameLimiter();
        for (int shown = 0, turn = 0; ; shown = (shown + turn + pages.Count) % pages.Count)
        {
            Show(pages[shown], isForPicture: false);
            window.Title = $"{pages[shown].Name}  ({shown + 1}/{pages.Count})  Page Up, Page Down";
            do
            {
                App.Step(limiter.NextFrame(App.FullFrameRate));
                if (App.WantsToQuit) return;
                turn = PagesToTurn();
            }
            while (turn == 0);
        }
    }

    static int PagesToTurn()
    {
        if (Keyboard.WasPressed(Key.PageDown)) return 1;
        return Keyboard.WasPressed(Key.PageUp) ? -1 : 0;
    }

    void Shoot(Page page, string folder)
    {
        Show(page, isForPicture: true);
        for (int frame = 0; frame < SettlingFrames + page.Seconds / Clock.FixedStep; frame++) App.Step();
        Screen.Capture().Save(Path.Combine(folder, $"{page.Name}.png"));
    }

    void Show(Page page, bool isForPicture)
    {
        Restart(isForPicture);
        const float HalfHeight = Screen.DesignHeight / 2f / Sprite.PixelsPerUnit;
        new SceneObject(Camera.MainName).Add(new Camera { OrthographicSize = HalfHeight, ClearColor = page.Background });
        page.Build(new SceneObject("Page"));
    }

    /// <summary>For a picture only the last frame is drawn, and any fault ends the run.</summary>
    void Restart(bool isForPicture)
    {
        App.Stop();
        App.Start(new(dataFolder)
        {
            Front = isForPicture ? null : window,
            Seed = isForPicture ? Seed : null,
            FaultsAreFatal = isForPicture
        });
        TypeRegistry.Register(typeof(Main).Assembly);
        Startup.RegisterContent();
    }
}
