using Engine.Scene;

namespace Engine.Tests.Scene;

public class BehaviourTests : RunningApp
{
    readonly List<string> diary = [];

    sealed class Diarist(List<string> diary, string name = "") : Behaviour
    {
        public Action? WhenUpdated;

        protected override void OnCreate() => diary.Add(name + "create");
        protected override void OnEnable() => diary.Add(name + "enable");
        protected internal override void OnStart() => diary.Add(name + "start");
        protected internal override void OnLateUpdate() => diary.Add(name + "late");
        protected override void OnDisable() => diary.Add(name + "disable");
        protected override void OnDestroy() => diary.Add(name + "destroy");

        protected internal override void OnUpdate()
        {
            diary.Add(name + "update");
            WhenUpdated?.Invoke();
        }
    }

    [Fact]
    public void HooksComeInOrderAndDestructionWaitsForTheEndOfTheFrame()
    {
        var parent = new SceneObject("parent");
        var child = new SceneObject("child", parent);
        var diarist = child.Add(new Diarist(diary));
        AssertDiary("create", "enable");

        parent.Destroy();
        Assert.True(diarist.Alive());
        Frames(2);

        AssertDiary("start", "update", "late", "disable", "destroy");
        Assert.False(parent.Alive() || child.Alive() || diarist.Alive());
        Assert.Empty(SceneTree.Roots);
    }

    [Fact]
    public void NothingRunsUnderAnInactiveParentAndStartComesOnlyOnce()
    {
        var parent = new SceneObject("parent") { Active = false };
        new SceneObject("child", parent).Add(new Diarist(diary));
        Frames();
        AssertDiary();

        parent.Active = true;
        Frames();
        AssertDiary("create", "enable", "start", "update", "late");

        parent.Active = false;
        parent.Active = true;
        Frames();
        AssertDiary("disable", "enable", "update", "late");
    }

    [Fact]
    public void BehavioursMayComeAndGoDuringTheUpdates()
    {
        var node = new SceneObject("node");
        var first = node.Add(new Diarist(diary, "1 "));
        var second = node.Add(new Diarist(diary, "2 "));
        Frames();
        diary.Clear();
        first.WhenUpdated = () =>
        {
            first.WhenUpdated = null;
            second.DestroyNow();
            node.Add(new Diarist(diary, "3 "));
        };

        Frames(2);

        AssertDiary("1 update", "2 disable", "2 destroy", "3 create", "3 enable", "3 start", "1 late", "3 late",
            "1 update", "3 update", "1 late", "3 late");
    }

    [Fact]
    public void AFaultIsLoggedOnceAndTheOthersGoOn()
    {
        Log.FaultsAreFatal = false;
        var node = new SceneObject("node");
        node.Add(new Diarist([])).WhenUpdated = () => throw new InvalidOperationException("broken");
        node.Add(new Diarist(diary));

        Frames(3);

        Assert.Equal(3, diary.Count(entry => entry == "update"));
        Assert.Equal(["[Diarist] InvalidOperationException: broken"], Complaints);
    }

    [Fact]
    public void UnloadingKeepsPersistentRoots()
    {
        var kept = new SceneObject("kept") { Persistent = true };
        var dropped = new SceneObject("dropped");

        SceneTree.Unload();

        Assert.Equal((true, false), (kept.Alive(), dropped.Alive()));
    }

    void AssertDiary(params string[] expected)
    {
        Assert.Equal(expected, diary);
        diary.Clear();
    }
}
