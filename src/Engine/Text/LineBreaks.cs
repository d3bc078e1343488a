namespace Engine.Text;

/// <summary>Where a line may end: Chinese nearly anywhere, other scripts between words.</summary>
static class LineBreaks
{
    const string NeverFirst = "，。！？、；：）】》」』”’…—～,.!?;:)]%";
    const string NeverLast = "（【《「『“‘([";
    const int FirstWideLetter = 0x2E80;

    public static bool AllowedBetween(int before, int after)
    {
        if (after == ' ' || IsOneOf(NeverFirst, after) || IsOneOf(NeverLast, before)) return false;
        return before is ' ' or '-' or '…' or '—' || IsWide(before) || IsWide(after);
    }

    public static bool IsWide(int code) => code >= FirstWideLetter;

    static bool IsOneOf(string marks, int code) => code <= char.MaxValue && marks.Contains((char)code);
}
