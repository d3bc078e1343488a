namespace Thornveil.Network;

/// <summary>The host's last few dealings with each guest: those that a dropped line may have left half done.</summary>
sealed class Recent<T>
{
    /// <summary>A full bag laid down, or a heap walked through, and more.</summary>
    const int MostForAGuest = 128;

    readonly Dictionary<Guest, Queue<T>> dealings = [];

    public IReadOnlyCollection<T> With(Guest guest) => dealings.GetValueOrDefault(guest) ?? [];

    public void Add(Guest guest, T dealing)
    {
        if (!dealings.TryGetValue(guest, out var latest)) dealings[guest] = latest = [];
        if (latest.Count == MostForAGuest) latest.Dequeue();
        latest.Enqueue(dealing);
    }

    public void Forget(Guest guest) => dealings.Remove(guest);
}
