using System.Runtime.CompilerServices;

namespace Engine.Entities;

/// <summary>
/// A query's clauses as bitmaps, combined level by level. The upper levels may promise too much, never too little.
/// </summary>
sealed class Matcher(Bitmap[] all, Bitmap[] any, Bitmap[] none)
{
    readonly Bitmap[] involved = [.. all, .. any, .. none];

    int emptinessVersion;
    bool wasEmpty = true;

    /// <summary>Changes whenever the set of matches may have.</summary>
    public int Version
    {
        get
        {
            int sum = 0;
            foreach (var bitmap in involved) sum += bitmap.Version;
            return sum;
        }
    }

    /// <summary>Asked for every query in every frame, so the answer is kept until something has changed.</summary>
    public bool IsEmpty
    {
        get
        {
            int version = Version;
            if (version != emptinessVersion)
            {
                wasEmpty = !new WordCursor(this).MoveNext();
                emptinessVersion = version;
            }
            return wasEmpty;
        }
    }

    public int Blocks
    {
        get
        {
            int blocks = any.Length == 0 ? int.MaxValue : 0;
            foreach (var bitmap in any) blocks = Math.Max(blocks, bitmap.Blocks);
            foreach (var bitmap in all) blocks = Math.Min(blocks, bitmap.Blocks);
            return blocks;
        }
    }

    public ulong Pages(int block)
    {
        ulong bits = any.Length == 0 ? ulong.MaxValue : 0;
        foreach (var bitmap in any) bits |= bitmap.UsedPages(block);
        foreach (var bitmap in all) bits &= bitmap.UsedPages(block);
        return bits;
    }

    public ulong Words(int page)
    {
        ulong bits = any.Length == 0 ? ulong.MaxValue : 0;
        foreach (var bitmap in any) bits |= bitmap.UsedWords(page);
        foreach (var bitmap in all) bits &= bitmap.UsedWords(page);
        return bits;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ulong Bits(int page, int word)
    {
        ulong bits = any.Length == 0 ? ulong.MaxValue : 0;
        foreach (var bitmap in any) bits |= bitmap.Word(page, word);
        foreach (var bitmap in all) bits &= bitmap.Word(page, word);
        if (bits == 0) return 0;
        foreach (var bitmap in none) bits &= ~bitmap.Word(page, word);
        return bits;
    }

    public bool Contains(int index) => (Bits(index >> Bitmap.PageShift, index >> 6 & 63) >> index & 1) != 0;

    public bool SurelyMatchesAllOf(int page)
    {
        foreach (var bitmap in all)
            if (bitmap.CountIn(page) < Bitmap.PageSize) return false;
        foreach (var bitmap in none)
            if (bitmap.CountIn(page) > 0) return false;
        return any.Length == 0;
    }
}
