namespace Thornveil;

/// <summary>
/// A count is a number of pieces, except for gear and magic: that is one piece, and the count is what is left of it.
/// </summary>
public static class Stacks
{
    extension(ItemAmount stack)
    {
        public bool IsEmpty => stack.ItemId < 1 || stack.Count < 1;

        public ItemData Item => ConfigManager.Instance.GetItemDataByItemId(stack.ItemId);

        public int Pieces => stack switch
        {
            { IsEmpty: true } => 0,
            { Item.CanStack: true } => stack.Count,
            _ => 1,
        };

        /// <summary>That many pieces of it, or all that there are.</summary>
        public ItemAmount Take(int pieces)
        {
            if (pieces < 1) return default;
            return pieces < stack.Pieces ? stack with { Count = pieces } : stack;
        }

        public ItemAmount Without(int pieces) => pieces < stack.Pieces ? stack with { Count = stack.Count - pieces } : default;

        /// <summary>How many pieces of another stack can join it.</summary>
        public int SpaceFor(ItemAmount other) => stack.ItemId == other.ItemId && stack.Item.CanStack
            ? Math.Clamp(stack.Item.StackMax - stack.Count, 0, other.Pieces)
            : 0;

        public ItemAmount Plus(int count) => stack with { Count = stack.Count + count };

        public ItemModel ToModel() =>
            stack.IsEmpty ? ItemProxy.CreateEmptyItem() : ItemProxy.CreateItem(stack.ItemId, stack.Count);
    }

    public static ItemAmount ToStack(this ItemModel? item) => item is null ? default : new(item.ItemId, item.ItemCount);
}
