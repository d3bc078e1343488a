namespace Engine.Entities;

/// <summary>Goes down a matcher's levels and stops at each word of 64 entities that holds a match.</summary>
struct WordCursor(Matcher matcher)
{
    readonly int blocks = matcher.Blocks;
    int block = -1;
    ulong pagesLeft, wordsLeft;

    public int Page { get; private set; }

    /// <summary>The entity index of bit 0.</summary>
    public int First { get; private set; }

    public ulong Bits { get; private set; }

    public bool MoveNext()
    {
        while (wordsLeft != 0 || NextPage())
        {
            int word = TakeLowest(ref wordsLeft);
            Bits = matcher.Bits(Page, word);
            First = (Page << Bitmap.PageShift) + word * 64;
            if (Bits != 0) return true;
        }
        return false;
    }

    public void SkipRestOfPage() => wordsLeft = 0;

    public static int TakeLowest(ref ulong bits)
    {
        int lowest = BitOperations.TrailingZeroCount(bits);
        bits &= bits - 1;
        return lowest;
    }

    bool NextPage()
    {
        while (wordsLeft == 0)
        {
            while (pagesLeft == 0)
            {
                block++;
                if (block >= blocks) return false;
                pagesLeft = matcher.Pages(block);
            }
            Page = block * 64 + TakeLowest(ref pagesLeft);
            wordsLeft = matcher.Words(Page);
        }
        return true;
    }
}
