using System.Reflection;
using Thornveil.Network;
using ThornveilUnitComponent;

namespace Thornveil.Tests;

/// <summary>One believable payload of every message, made from the names of its fields so that none can be forgotten.</summary>
sealed class SampleMessages(Vector2 place, uint unitId, uint otherUnitId)
{
    public static MessageAttribute MarkOf(Type message) => message.GetCustomAttribute<MessageAttribute>()!;

    /// <summary>What is written after reading; null when the payload is refused.</summary>
    public static byte[]? Rewritten(Type message, byte[] payload, MessageCodec? reader = null) =>
        (byte[]?)Call(nameof(Rewrite), message, payload, reader ?? new());

    public byte[] Of(Type message) => (byte[])Call(nameof(Write), message, Make(message, ""))!;

    static object? Call(string method, Type message, params object[] arguments) => typeof(SampleMessages)
        .GetMethod(method, BindingFlags.NonPublic | BindingFlags.Static)!.MakeGenericMethod(message).Invoke(null, arguments);

    static byte[] Write<T>(T message) where T : struct, ILayout<T> => new MessageCodec().Write(message).ToArray();

    static byte[]? Rewrite<T>(byte[] payload, MessageCodec reader) where T : struct, ILayout<T> =>
        reader.TryRead(payload, out T message) ? Write(message) : null;

    object Make(Type type, string name)
    {
        if (type == typeof(string)) return "abc";
        if (type == typeof(Vector2)) return name == "Place" ? place : new Vector2(1, 2);
        if (type == typeof(byte[])) return name == "Payload" ? new byte[40] : [1, 2, 3];
        if (type == typeof(InfoBlob)) return UnitManager.GetDropItemInfo(ItemIDConst.ITEM_ID_Apple, 1);
        if (type.IsEnum) return Enum.ToObject(type, 1);
        if (type.IsPrimitive) return Convert.ChangeType(Number(name), type);
        if (type.IsGenericType)
        {
            var rows = Array.CreateInstance(type.GenericTypeArguments[0], 1);
            rows.SetValue(Make(type.GenericTypeArguments[0], name), 0);
            return rows;
        }

        var fields = type.GetConstructors().SingleOrDefault()?.GetParameters() ?? [];
        return Activator.CreateInstance(type, [.. fields.Select(field => type == typeof(WorldInitSeg_WorldBasic)
            && field.Name is "Height" or "Width" ? (short)64 : Make(field.ParameterType, field.Name!))])!;
    }

    double Number(string name) => name switch
    {
        "UnitId" or "PlayerUnitId" or "AttackerUnitId" or "CreatorUnitId" => unitId,
        "BulletUnitId" or "BulletUnitIds" => unitId + 1,
        "UnitType" => UnitType.ITEM,
        _ when name.Contains("UnitId") => otherUnitId,
        _ when name.EndsWith("ItemId") => ItemIDConst.ITEM_ID_Apple,
        _ when name.EndsWith('I') => (int)place.Y - 1,
        _ when name.EndsWith('J') => (int)place.X,
        _ => 1,
    };
}
