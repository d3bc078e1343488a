namespace Engine.Entities;

/// <summary>For each single entity a bit per component type, so that destroying it need not ask hundreds of stores.</summary>
sealed class Signatures
{
    ulong[] bits = [];
    int entities, wordsEach;

    public void Set(int index, int typeId)
    {
        Reach(index, typeId);
        bits[index * wordsEach + (typeId >> 6)] |= 1UL << typeId;
    }

    public void Reach(int index, int typeId)
    {
        if (index >= entities || typeId >> 6 >= wordsEach) Grow(index, typeId);
    }

    /// <summary>The next type at or above <paramref name="typeId"/> that the entity was ever given, or −1.</summary>
    public int Next(int index, int typeId)
    {
        if (index >= entities) return -1;
        for (; typeId >> 6 < wordsEach; typeId = (typeId | 63) + 1)
        {
            ulong rest = bits[index * wordsEach + (typeId >> 6)] >> typeId;
            if (rest != 0) return typeId + BitOperations.TrailingZeroCount(rest);
        }
        return -1;
    }

    public void Clear(int index)
    {
        if (index < entities) Array.Clear(bits, index * wordsEach, wordsEach);
    }

    void Grow(int index, int typeId)
    {
        int newEntities = Math.Max(entities, (int)BitOperations.RoundUpToPowerOf2((uint)index + 1));
        int newWords = Math.Max(wordsEach, (typeId >> 6) + 1);
        var grown = new ulong[newEntities * newWords];
        for (int i = 0; i < entities; i++) Array.Copy(bits, i * wordsEach, grown, i * newWords, wordsEach);
        bits = grown;
        entities = newEntities;
        wordsEach = newWords;
    }
}
