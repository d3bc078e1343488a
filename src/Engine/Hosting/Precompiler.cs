using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Resources;

namespace Engine.Hosting;

/// <summary>
/// The runtime compiles a method when it is first called, and the frame that does something for the first time waits for
/// that. This has it done beforehand on spare cores. Nothing is run, and whatever it misses is compiled as usual.
/// </summary>
public sealed class Precompiler(params Assembly[] own)
{
    const BindingFlags Declared =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    /// <summary>Generic code may name ever deeper forms of itself.</summary>
    const int DeepestNesting = 4;

    /// <summary>
    /// Soon after the last method, the runtime holds one frame for 30 ms to begin counting calls. With more threads that comes
    /// while a world is still being generated; with two it usually comes later, still behind the loading view.
    /// </summary>
    const int MaxThreads = 2;

    /// <summary>By handle: keeping the members themselves alive would give the garbage collector work.</summary>
    readonly HashSet<(nint Type, nint Method)> seen = [];

    /// <summary>Returns at once. Half of the cores are left to the frames, so with a single one nothing is compiled.</summary>
    /// <param name="isUrgent">These types come first.</param>
    public Task Begin(Func<Type, bool> isUrgent)
    {
        var waiting = new Lazy<ConcurrentQueue<Type>>(() =>
            new(own.SelectMany(assembly => assembly.GetTypes()).OrderByDescending(isUrgent)));
        return Task.WhenAll(Enumerable.Range(0, Math.Min(Environment.ProcessorCount / 2, MaxThreads))
            .Select(_ => Task.Factory.StartNew(Work, TaskCreationOptions.LongRunning)));

        void Work()
        {
            while (waiting.Value.TryDequeue(out var type)) CompileMethodsOf(type);
        }
    }

    internal void CompileMethodsOf(Type type)
    {
        foreach (var method in MethodsOf(type)) Compile(method);
    }

    void Compile(MethodBase method)
    {
        if (method.ContainsGenericParameters || !IsNew(method.DeclaringType!, method)) return;
        if (method.GetMethodBody() is not { } body) return;
        Type[] ofType = method.DeclaringType!.GenericTypeArguments, ofMethod = ArgumentsOf(method);
        Type[] all = [.. ofType, .. ofMethod];
        if (method.IsDefined(typeof(NotPrecompiledAttribute)) || all.Any(type => Nesting(type) > DeepestNesting)) return;

        // A virtual method is passed over unless it has been given an entry point.
        method.MethodHandle.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method.MethodHandle, Array.ConvertAll(all, type => type.TypeHandle));

        foreach (int token in ILReader.MemberTokens(body))
            Follow(method.Module.ResolveMember(token, ofType, ofMethod)!);
    }

    /// <summary>Generic code is compiled anew for each struct, and those forms are found only where they are used.</summary>
    void Follow(MemberInfo used)
    {
        Follow(used.DeclaringType!);
        if (used is not MethodBase method) return;

        foreach (var type in ArgumentsOf(method)) Follow(type);
        if (method.DeclaringType!.GenericTypeArguments.Concat(ArgumentsOf(method)).Any(type => IsOwn(method) || type.IsValueType))
            Compile(method);
    }

    /// <summary>Its constructors and overrides are called without being named. Libraries have too many overrides.</summary>
    void Follow(Type type)
    {
        if (!type.IsGenericType || !IsNew(type)) return;
        foreach (var method in MethodsOf(type))
            if (method == type.TypeInitializer || (IsOwn(type) && (method.IsVirtual || method.IsConstructor))) Compile(method);
    }

    /// <summary>Every record is given these, and they would be a large part of the work.</summary>
    static bool IsRarelyCalled(MethodBase method) =>
        method.Name is "ToString" or "PrintMembers" or "Equals" or "GetHashCode"
        && method.IsDefined(typeof(CompilerGeneratedAttribute));

    bool IsNew(Type type, MethodBase? method = null)
    {
        lock (seen) return seen.Add((type.TypeHandle.Value, method?.MethodHandle.Value ?? 0));
    }

    bool IsOwn(MemberInfo member) => own.Contains(member.Module.Assembly);

    static IEnumerable<MethodBase> MethodsOf(Type type) =>
        type.GetMembers(Declared).OfType<MethodBase>().Where(method => !IsRarelyCalled(method));

    static Type[] ArgumentsOf(MethodBase method) => method.IsGenericMethod ? method.GetGenericArguments() : [];

    static int Nesting(Type type) => 1 + type.GenericTypeArguments.Select(Nesting).DefaultIfEmpty().Max();
}
