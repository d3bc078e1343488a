using System.Xml.Linq;
using Engine.Interface;
using Engine.Resources;

namespace Thornveil;

/// <summary>Puts stars over listed words in whatever a player types for others to see.</summary>
public static class FilterHelper
{
    public const string FILTER_DATA_PATH = "Thornveil/Config/FilterData";

    /// <summary>A single character is no offence in a name.</summary>
    public const int NameMinMatchLength = 2;

    /// <summary>Text without a listed word comes back as the same object.</summary>
    /// <param name="skipDigitChars">A digit is never masked, and ends any word that runs through it.</param>
    [return: System.Diagnostics.CodeAnalysis.NotNullIfNotNull(nameof(content))]
    public static string? FilterWords(string? content, int minMatchLength = 1, bool skipDigitChars = false)
    {
        char[]? masked = null;
        for (int start = 0; start < content?.Length; start++)
        {
            int length = WordList.Instance.ShortestWordAt(content.AsSpan(start), minMatchLength, skipDigitChars);
            if (length > 0) Array.Fill(masked ??= content.ToCharArray(), '*', start, length);
        }

        return masked is null ? content : new(masked);
    }

    public static string FilterWordsForName(string? content) =>
        FilterWords(content ?? "", NameMinMatchLength, skipDigitChars: true);

    public static bool HaveIllegalChar(string? content, int minMatchLength = 1, bool skipDigitChars = false) =>
        !ReferenceEquals(FilterWords(content, minMatchLength, skipDigitChars), content);

    public static bool HaveIllegalName(string? content) => HaveIllegalChar(content, NameMinMatchLength, skipDigitChars: true);

    /// <summary>
    /// A listener for the field's <see cref="InputField.ValueChanged"/> that masks while the player types. It remembers what he
    /// really typed, so that deleting a star deletes the character under it and the rest of the word shows again.
    /// </summary>
    public static Action<string> CreateLiveMaskListener(InputField inputField, int minMatchLength)
    {
        string typed = inputField.Text;
        string shown = Mask(typed);
        return display =>
        {
            if (display == shown) return;
            typed = ApplyInputChange(typed, shown, display);
            shown = Mask(typed);
            inputField.Text = shown;
        };

        string Mask(string text) => FilterWords(text, minMatchLength, skipDigitChars: minMatchLength > 1);
    }

    /// <summary>Makes in the typed text the edit that turned one display into the other.</summary>
    static string ApplyInputChange(string typed, string before, string after)
    {
        int head = before.AsSpan().CommonPrefixLength(after);
        int shorter = Math.Min(before.Length, after.Length);
        int tail = 0;
        while (head + tail < shorter && before[^(tail + 1)] == after[^(tail + 1)]) tail++;
        return typed[..head] + after[head..^tail] + typed[^tail..];
    }

    /// <summary>The listed words as a tree of their characters, read when it is first needed.</summary>
    sealed class WordList : CSharpSingle<WordList>
    {
        const StringSplitOptions Tidily = StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries;

        readonly Node root = new();

        public WordList()
        {
            var table = Assets.Find<XDocument>(FILTER_DATA_PATH);
            if (table is null) Debug.LogError($"can't find {FILTER_DATA_PATH}");
            foreach (var entry in table?.Descendants("row").Elements("name") ?? [])
                Array.ForEach(entry.Value.Split('"', Tidily), Insert);
        }

        /// <summary>
        /// The length of the first word of at least that length with which the text begins; 0 if there is none.
        /// </summary>
        public int ShortestWordAt(ReadOnlySpan<char> text, int minLength, bool stopsAtDigits)
        {
            var node = root;
            for (int i = 0; i < text.Length; i++)
            {
                if ((stopsAtDigits && char.IsAsciiDigit(text[i])) || !node.Next.TryGetValue(text[i], out node)) break;
                if (node.EndsWord && i + 1 >= minLength) return i + 1;
            }

            return 0;
        }

        void Insert(string word)
        {
            var node = root;
            foreach (char sign in word) node = node.Next.GetValueOrDefault(sign) ?? (node.Next[sign] = new());
            node.EndsWord = true;
        }
    }

    sealed class Node
    {
        public Dictionary<char, Node> Next { get; } = [];
        public bool EndsWord { get; set; }
    }
}
