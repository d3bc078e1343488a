namespace Thornveil.Network;

/// <summary>
/// A guest's, from when he comes until he leaves. All that he says carries it until it is heard; by then his credit may have
/// passed on to a newcomer.
/// </summary>
public sealed class Account(string uid, Credit credit)
{
    public string Uid => uid;

    public Credit Credit => credit;

    public bool IsClosed { get; internal set; }

    /// <summary>Last words may use up half a credit, so that they silence nobody who has it now.</summary>
    public bool MustWait => credit.ShareUsed > (IsClosed ? 0.5 : 1);
}
