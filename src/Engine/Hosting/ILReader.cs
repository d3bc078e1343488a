using System.Reflection;
using System.Reflection.Emit;
using static System.Reflection.Emit.OperandType;

namespace Engine.Hosting;

/// <summary>Reads the instructions of a method.</summary>
static class ILReader
{
    static readonly Dictionary<short, OperandType> Operands = typeof(OpCodes).GetFields()
        .Select(member => (OpCode)member.GetValue(null)!).ToDictionary(code => code.Value, code => code.OperandType);

    /// <summary>The numbers under which its module knows the methods and fields that it uses.</summary>
    public static IEnumerable<int> MemberTokens(MethodBody body)
    {
        byte[] code = body.GetILAsByteArray()!;
        for (int at = 0; at < code.Length;)
        {
            short instruction = code[at++];
            if (instruction == OpCodes.Prefix1.Value) instruction = (short)(instruction << 8 | code[at++]);

            var operand = Operands[instruction];
            if (operand is InlineMethod or InlineField) yield return BitConverter.ToInt32(code, at);
            at += operand switch
            {
                InlineNone => 0,
                ShortInlineBrTarget or ShortInlineI or ShortInlineVar => 1,
                InlineVar => 2,
                InlineI8 or InlineR => 8,
                InlineSwitch => 4 + 4 * BitConverter.ToInt32(code, at),
                _ => 4,
            };
        }
    }
}
