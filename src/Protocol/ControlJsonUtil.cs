using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Thornveil.Network;

/// <summary>
/// Control messages are compact JSON objects. The readers are tolerant: a number may come as a text, a boolean as a number,
/// and what is missing, null or nonsensical gives the fallback.
/// </summary>
public static class ControlJsonUtil
{
    static readonly JsonSerializerOptions PlainUtf8 = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    public static byte[] ToFrame(this JsonObject message, MsgType type) =>
        PacketCodec.BuildFrame(type, message.ToJsonString(PlainUtf8));

    public static JsonElement ParseObject(ReadOnlySpan<byte> json) =>
        JsonElement.Parse(json) is { ValueKind: JsonValueKind.Object } message
            ? message
            : throw new JsonException("not an object");

    /// <summary>What parsing and reading throw: for bad syntax, a text that is not Unicode, a number out of range.</summary>
    public static bool IsMalformed(Exception e) => e is JsonException or InvalidOperationException or OverflowException;

    public static JsonElement? Get(this JsonElement parent, string key) =>
        parent.ValueKind == JsonValueKind.Object && parent.TryGetProperty(key, out var value)
        && value.ValueKind != JsonValueKind.Null ? value : null;

    public static string GetString(this JsonElement parent, string key, string fallback = "") =>
        parent.Get(key)?.ToString() ?? fallback;

    public static int GetInt(this JsonElement parent, string key, int fallback = 0) => parent.GetNullableInt(key) ?? fallback;

    public static int? GetNullableInt(this JsonElement parent, string key) => checked((int?)GetNumber(parent, key));

    public static long GetLong(this JsonElement parent, string key, long fallback = 0) => GetNumber(parent, key) ?? fallback;

    public static bool GetBool(this JsonElement parent, string key, bool fallback = false)
    {
        if (parent.Get(key) is { ValueKind: JsonValueKind.Number } value && value.TryGetInt64(out long number))
            return number != 0;
        return parent.GetString(key).ToLowerInvariant() switch
        {
            "true" or "1" => true,
            "false" or "0" => false,
            _ => fallback,
        };
    }

    static long? GetNumber(JsonElement parent, string key) => parent.Get(key) switch
    {
        { ValueKind: JsonValueKind.Number } value => value.TryGetInt64(out long whole) ? whole : checked((long)value.GetDouble()),
        { } value when long.TryParse(value.ToString(), out long parsed) => parsed,
        _ => null,
    };
}
