namespace Benchmarks;

/// <summary>
/// Measurements that are run together. A class that derives from this is found automatically; several may share a name.
/// </summary>
abstract class BenchGroup(string name)
{
    public string Name => name;

    public abstract void Run(Report report);
}
