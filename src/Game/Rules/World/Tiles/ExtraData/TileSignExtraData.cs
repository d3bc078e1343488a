namespace Thornveil;

/// <summary>The text on a sign.</summary>
public sealed class TileSignExtraData(byte[]? bytes = null) : TileExtraDataBase
{
    public const int MaxMessageLength = 50;

    public string message = Normalize(new BytePackage(bytes).ReadString());

    public static string Normalize(string? text) =>
        (text ?? "").Replace("\r\n", "\n").Replace('\r', '\n').Trim().Shorten(MaxMessageLength);

    protected override void Write(BytePackage package) => package.WriteString(Normalize(message));
}
