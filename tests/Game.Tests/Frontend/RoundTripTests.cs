using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Animation;
using Engine.Hosting;
using Engine.Scene;

namespace Thornveil.Tests;

public class RoundTripTests : WorldFixture
{
    const BindingFlags Any = BindingFlags.Public | BindingFlags.NonPublic;

    [Fact]
    public void TenVisitsLeaveNoMoreBehindThanTwo()
    {
        var left = new List<WeakReference>();
        var censuses = new List<string[]>();
        for (int visit = 1; visit <= 10; visit++)
        {
            if (visit > 1) QuickStart.EnterWorld(WorldName);
            UntilPlaying();
            Seconds(1);
            NoteWhatMustGo(left);
            Facade.Instance.SendCommand(CtrlName.WorldCtrl, WorldCtrl.DESTROY_WORLD);
            Seconds(2);
            if (visit is 2 or 10) censuses.Add([.. Census().Order()]);
        }

        Assert.Empty(censuses[1].Except(censuses[0]));

        // What lasts may still point at the latest visit, until the next one takes its place.
        GC.Collect();
        var kept = left.Select(thing => thing.Target).OfType<object>().CountBy(thing => thing.GetType());
        Assert.DoesNotContain(kept, kind => kind.Value > 1);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    static void NoteWhatMustGo(List<WeakReference> left) => left.AddRange(
        new object[] { Views.currentScene!, Tiles, Grid, Units, Bag, ConfigManager.Instance, InputManager.Instance! }
            .Select(thing => new WeakReference(thing)));

    /// <summary>How many there are of all that could pile up.</summary>
    IEnumerable<string> Census()
    {
        var objects = SceneTree.Roots.SelectMany(root => root.Walk()).ToList();
        yield return $"objects: {objects.Count}, tweens: {Tweens.Count}, entities: {Entities.Count}";

        var observers = (IDictionary)Private(Private(Facade.Instance, "notificationCore"), "observers");
        foreach (string name in observers.Keys) yield return $"observers of {name}: {((ICollection)observers[name]!).Count}";

        var types = new[] { typeof(Main), typeof(App) }.SelectMany(type => type.Assembly.GetTypes());
        var systems = ((IDictionary)Private(World, "systems")).Values.Cast<object>();
        var owners = systems.Concat(objects.SelectMany(node => node.Behaviours)).Append(Facade.Instance);
        foreach (var type in types.Where(type => !type.ContainsGenericParameters && !type.Name.StartsWith('<')))
            yield return Listeners(type, owner: null);
        foreach (object owner in owners) yield return Listeners(owner.GetType(), owner);
    }

    /// <summary>Without an owner, those of the static events.</summary>
    static string Listeners(Type type, object? owner) => $"listeners of {type}: " + type
        .GetFields(Any | (owner is null ? BindingFlags.Static : BindingFlags.Instance))
        .Where(field => field.FieldType.IsSubclassOf(typeof(Delegate)))
        .Sum(field => (field.GetValue(owner) as Delegate)?.GetInvocationList().Length ?? 0);

    static object Private(object owner, string field) =>
        owner.GetType().GetField(field, Any | BindingFlags.Instance)!.GetValue(owner)!;
}
