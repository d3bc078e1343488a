using System.Runtime.CompilerServices;
using Engine.Resources;

namespace Engine.Entities;

/// <summary>
/// A set of entity indexes in three levels: a bit for each entity, for each word of 64, and for each page of 64 words.
/// The upper levels let a query pass over a million entities that do not match in a handful of steps.
/// </summary>
sealed class Bitmap
{
    public const int PageShift = 12, PageSize = 1 << PageShift, InPage = PageSize - 1;

    struct Page
    {
        public ulong[]? Words;
        public ulong UsedWords;
        public int Count;
    }

    static readonly Pool<ulong[]> spareWords = new(() => new ulong[64]);

    Page[] pages = [];
    ulong[] usedPages = [];

    public int Count { get; private set; }

    /// <summary>Grows with every change of the set.</summary>
    public int Version { get; private set; }

    /// <summary>How many blocks of 64 pages there are to look at.</summary>
    public int Blocks => usedPages.Length;

    public ulong UsedPages(int block) => (uint)block < (uint)usedPages.Length ? usedPages[block] : 0;

    public ulong UsedWords(int page) => (uint)page < (uint)pages.Length ? pages[page].UsedWords : 0;

    public int CountIn(int page) => (uint)page < (uint)pages.Length ? pages[page].Count : 0;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ulong Word(int page, int word) => (uint)page < (uint)pages.Length && pages[page].Words is { } words ? words[word] : 0;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Contains(int index) => (Word(index >> PageShift, index >> 6 & 63) >> index & 1) != 0;

    /// <summary>False when it was there already.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Add(int index) => AddBits(index, 1UL << index) != 0;

    public void AddRun(int first, int count)
    {
        for (int end = first + count; first < end;)
        {
            if ((first & InPage) == 0 && end - first >= PageSize)
            {
                FillPage(first >> PageShift);
                first += PageSize;
                continue;
            }
            int inWord = Math.Min(64 - (first & 63), end - first);
            AddBits(first, ulong.MaxValue >> (64 - inWord) << first);
            first += inWord;
        }
    }

    /// <summary>The bits are those of 64 neighbours, which may lie in two words.</summary>
    public void AddSome(int first, ulong bits)
    {
        int shift = first & 63;
        ulong lower = bits << shift;
        ulong upper = shift == 0 ? 0 : bits >> (64 - shift);
        if (lower != 0) AddBits(first, lower);
        if (upper != 0) AddBits(first + 64, upper);
    }

    /// <summary>False when it was not there.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Remove(int index)
    {
        if (!Contains(index)) return false;
        int word = index >> 6 & 63;
        ref var page = ref pages[index >> PageShift];
        page.Words![word] &= ~(1UL << index);
        if (page.Words[word] == 0) page.UsedWords &= ~(1UL << word);
        page.Count--;
        Count--;
        Version++;
        if (page.Count == 0) Close(index >> PageShift);
        return true;
    }

    public void RemoveFromPage(int firstPage)
    {
        for (int number = firstPage; number < pages.Length; number++)
        {
            if (pages[number].Words is not { } words) continue;
            Count -= pages[number].Count;
            Version++;
            Array.Clear(words);
            Close(number);
        }
    }

    /// <summary>For all sets together.</summary>
    public static void ReservePages(int count) => spareWords.ReserveMore(count);

    /// <summary>Makes its list of pages long enough for this one.</summary>
    public void Reach(int page)
    {
        if (page < pages.Length) return;
        Array.Resize(ref usedPages, page / 64 + 1);
        Array.Resize(ref pages, usedPages.Length * 64);
    }

    /// <summary>The lowest index in the set, which must not be empty.</summary>
    public int Lowest()
    {
        int block = usedPages.AsSpan().IndexOfAnyExcept(0UL);
        int page = block * 64 + BitOperations.TrailingZeroCount(usedPages[block]);
        int word = BitOperations.TrailingZeroCount(pages[page].UsedWords);
        return (page << PageShift) + word * 64 + BitOperations.TrailingZeroCount(Word(page, word));
    }

    /// <summary>Sets bits in the word that holds the index; returns how many of them are new.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    int AddBits(int index, ulong bits)
    {
        int number = index >> PageShift, word = index >> 6 & 63;
        if ((uint)number >= (uint)pages.Length || pages[number].Words is null) Open(number);
        ref var page = ref pages[number];
        int added = BitOperations.PopCount(bits & ~page.Words![word]);
        page.Words[word] |= bits;
        page.UsedWords |= 1UL << word;
        page.Count += added;
        Count += added;
        Version += added;
        return added;
    }

    void FillPage(int number)
    {
        if (CountIn(number) == 0) Open(number);
        ref var page = ref pages[number];
        Array.Fill(page.Words!, ulong.MaxValue);
        Count += PageSize - page.Count;
        Version += PageSize - page.Count;
        page.UsedWords = ulong.MaxValue;
        page.Count = PageSize;
    }

    void Open(int page)
    {
        Reach(page);
        pages[page].Words = spareWords.Take();
        usedPages[page >> 6] |= 1UL << page;
    }

    void Close(int page)
    {
        spareWords.Return(pages[page].Words!);
        pages[page] = default;
        usedPages[page >> 6] &= ~(1UL << page);
    }
}
