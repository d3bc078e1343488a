/*
 * Checks how the Facade hub delivers notifications, runs commands by controller name, keeps
 * proxies, and times its collection pass, and how singletons are disposed. Listeners and nested
 * service classes append a word to the shared static list, which the tests compare with an
 * expected sequence or poll for a first entry. xUnit constructs the class anew for each test, so
 * the constructor empties that list and registers this assembly's types before a test names them.
 */
using Engine.Resources;
using Engine.Scene;

namespace Thornveil.Tests;

public class FacadeTests : GameFixture
{
    static readonly List<string> heard = [];

    public FacadeTests()
    {
        heard.Clear();
        TypeRegistry.Register(typeof(FacadeTests).Assembly);
    }

    static Facade Hub => Facade.Instance;

    [Fact]
    public void NotificationsCommandsAndAResetComeInTheirOrder()
    {
        // Observers run newest first, so the expected order is C, B, A. B is gone after its first
        // call, and C's followData is put before the posted arguments, giving C(7,x).
        Hub.AddObserver("ring", Listener("A"));
        Hub.AddObserver("ring", Listener("B"), once: true);
        Hub.AddObserver("ring", Listener("C"), followData: 7);
        Hub.AddObserver(Facade.NOTI_FACADE_DISPOSE, Listener("farewell"));

        Assert.Equal(1, Hub.SendCommand(nameof(BellCtrl), BellCtrl.Ring, "x"));
        // An unknown command id returns null before anything is posted or counted, so the next
        // ring still returns 2.
        Assert.Null(Hub.SendCommand(nameof(BellCtrl), 99));
        var before = Hub.GetProxy<TallyProxy>();
        // Drops the proxies but not the controllers or observers: the ring count goes on to 2, and
        // A and C are heard again.
        Hub.DisposePart();
        Hub.InitPart();
        Assert.NotSame(before, Hub.GetProxy<TallyProxy>());
        Assert.Equal(2, Hub.SendCommand(nameof(BellCtrl), BellCtrl.Ring, "y"));
        // The farewell notification must go out while observers are still registered, hence before
        // the proxy and the controller are disposed.
        Facade.DisposeInstance();

        Assert.Equal(
            [
                "controller made", "C(7,x)", "B(x)", "A(x)", "proxy made", "proxy gone", "proxy made", "C(7,y)", "A(y)",
                "farewell()", "proxy gone", "controller gone",
            ],
            heard);
        Assert.False(Facade.HasInstance);
    }

    [Fact]
    public void ObserversMayComeAndGoDuringAPost()
    {
        var oldest = Listener("oldest");
        var doomed = Listener("doomed");
        Hub.AddObserver("ring", oldest);
        // Adding the same delegate twice registers it once, so "oldest()" is expected a single
        // time.
        Hub.AddObserver("ring", oldest);
        Hub.AddObserver("ring", doomed);
        // Added last and so called first: it removes "doomed" before its turn comes, and the
        // observer it adds is not called in the post under way.
        Hub.AddObserver("ring", _ =>
        {
            heard.Add("meddler");
            Hub.RemoveObserver("ring", doomed);
            Hub.AddObserver("ring", Listener("late"));
        });
        // A once observer must be removed before it is called, otherwise the nested post would
        // reach it again and "echo" would be recorded more than once.
        Hub.AddObserver("echo", _ =>
        {
            heard.Add("echo");
            Hub.PostNotification("echo");
        }, once: true);

        Hub.PostNotification("ring");
        Hub.PostNotification("echo");
        Assert.Equal(["meddler", "oldest()", "echo"], heard);
    }

    [Fact]
    public void OnlyCachedServicesOfTheRightKindAreKept()
    {
        // FleetingProxy does not set cache, so two requests give two objects.
        Assert.NotSame(Hub.GetProxy<FleetingProxy>(), Hub.GetProxy<FleetingProxy>());
        Assert.Null(Hub.SendCommand(nameof(TallyProxy), 0));
        Assert.Contains(nameof(TallyProxy), Assert.Single(Complaints));

        Hub.SendCommand(nameof(BellCtrl), BellCtrl.Ring);
        Hub.RemoveController(nameof(BellCtrl));
        // GetController only looks up and does not create. The next command makes a fresh
        // controller, whose count starts again at 1.
        Assert.Null(Hub.GetController<BellCtrl>());
        Assert.Equal(1, Hub.SendCommand(nameof(BellCtrl), BellCtrl.Ring));
    }

    [Fact]
    public void EachProxyOfTheGameIsKept()
    {
        foreach (var proxy in typeof(ItemProxy).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(ProxyBase))))
            Assert.Same(Hub.GetProxy(proxy.Name), Hub.GetProxy(proxy.Name));
    }

    [Theory]
    [InlineData(true, false, 1)]
    [InlineData(true, true, 30)]
    [InlineData(false, false, 30)]
    public void TheCollectionPassWaitsForCalmButNotForEver(bool isAsked, bool isBusy, int expectedTick)
    {
        Frames(60);
        Hub.GC(immediate: true);
        // Added after the immediate pass, so that pass cannot put "swept" into the list and end
        // the loop early.
        Hub.AddManager<Sweeper>("sweeper");
        if (isAsked) Hub.GC();
        if (isBusy) Hub.CPUBusyAdd();

        int tick = 0;
        // The tick is counted after the round that sweeps, so a sweep in the first round gives 1.
        // The bound of 100 makes a pass that never comes fail the assertion instead of hanging.
        for (; heard.Count == 0 && tick < 100; tick++)
        {
            Hub.OnThreadingTimer();
            Frames();
        }
        Assert.Equal(expectedTick, tick);
    }

    [Fact]
    public void TheCollectionPassUnloadsOnlyWhatNobodyHolds()
    {
        int loads = 0;
        Assets.Provide("test/", _ => new byte[++loads]);
        byte[] held = Assets.Load<byte[]>("test/held")!;
        // Loading inside a delegate leaves no local in the test that would keep the array
        // reachable during GC.Collect.
        Action glance = () => Assets.Load<byte[]>("test/dropped");
        glance();

        Hub.GC(immediate: true);
        GC.Collect();
        Assert.Same(held, Assets.Load<byte[]>("test/held"));
        glance();
        // One load for "held", which the later assertion keeps reachable, and two for "dropped",
        // which was unloaded between the glances.
        Assert.Equal(3, loads);
    }

    [Fact]
    public void DisposingOneSingletonLeavesTheOthers()
    {
        var timers = TimerFacade.Instance;
        var linker = MonoLinker.Instance;
        Assert.Throws<InvalidOperationException>(() => new TimerFacade());

        TimerFacade.DisposeInstance();
        // A frame passes first, so that destruction put off until then would show in the check on
        // the linker.
        Frames();
        Assert.True(linker.Alive());
        Assert.NotSame(timers, TimerFacade.Instance);
    }

    static Delegates.D_ParamsObj Listener(string name) => args => heard.Add($"{name}({string.Join(',', args)})");

    sealed class BellCtrl : ControllerBase
    {
        public const int Ring = 1;

        int rings;

        public override object? ExecuteCommand(int cmdId, object?[] cmdArgs)
        {
            if (cmdId != Ring) return null;
            PostNotification("ring", cmdArgs);
            return ++rings;
        }

        public override void Dispose() => heard.Add("controller gone");

        protected override void OnCreate()
        {
            // Without this flag each command would get a new controller and the ring count would
            // not pass 1.
            cache = true;
            heard.Add("controller made");
        }
    }

    sealed class TallyProxy : ProxyBase
    {
        public override void Dispose() => heard.Add("proxy gone");

        protected override void OnCreate()
        {
            cache = true;
            heard.Add("proxy made");
        }
    }

    sealed class FleetingProxy : ProxyBase;

    sealed class Sweeper : ManagerBase
    {
        public override void OnGC() => heard.Add("swept");
    }
}
