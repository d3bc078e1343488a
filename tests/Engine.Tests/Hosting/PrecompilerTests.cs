using System.Runtime;
using Engine.Hosting;

namespace Engine.Tests.Time;

public sealed class PrecompilerTests
{
    static bool wasConstructed;

    [Fact]
    public void CompilesOverridesAndGenericFormsButRunsNothing()
    {
        new Precompiler(typeof(Sample).Assembly).CompileMethodsOf(typeof(Sample));
        Assert.False(wasConstructed);

        long before = JitInfo.GetCompiledMethodCount(currentThread: true);
        int answer = new Sample().GetHashCode();
        Assert.Equal(before, JitInfo.GetCompiledMethodCount(currentThread: true));
        Assert.Equal((Sample.Answer, true), (answer, wasConstructed));
    }

    sealed class Sample
    {
        public const int Answer = 7;

        static Sample() => wasConstructed = true;

        public override int GetHashCode() => new Box<int>(Answer).Open();
    }

    abstract class Container<T>
    {
        public abstract T Open();
    }

    sealed class Box<T>(T content) : Container<T>
    {
        public override T Open() => content;
    }
}
