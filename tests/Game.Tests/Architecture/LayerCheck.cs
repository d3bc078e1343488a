using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Thornveil.Tests;

/// <summary>
/// Finds where a source file names something of a higher layer. It asks the compiler rather than reading the built
/// assembly, in which constants, members of enumerations and <c>nameof</c> leave no trace.
/// </summary>
static class LayerCheck
{
    /// <summary>The top folders of the game. Each may use those before it.</summary>
    static readonly List<string> Order = ["Foundation", "Data", "Rules", "Services", "Views", "StartUp"];

    /// <returns>Lines such as "Rules/Door.cs uses PanelChest".</returns>
    public static List<string> UpwardUses(Compilation game)
    {
        var files = game.SyntaxTrees.ToList();

        // Resolving every name would take as long as a build, so only those spelt like one of a higher layer are.
        var lastLayerOf = files.SelectMany(file => NamesDeclaredIn(file).Select(name => (name, layer: LayerOf(file))))
            .GroupBy(declared => declared.name, declared => declared.layer)
            .ToDictionary(name => name.Key, layers => layers.Max());

        return [.. files.AsParallel().SelectMany(UsesIn).Distinct().Order()];

        IEnumerable<string> UsesIn(SyntaxTree file)
        {
            var model = game.GetSemanticModel(file);
            return
                from token in file.GetRoot().DescendantTokens()
                where lastLayerOf.GetValueOrDefault(token.ValueText) > LayerOf(file)
                let type = TypeNamedBy(token.Parent!, model)
                where type is not null && type.DeclaringSyntaxReferences.Any(part => LayerOf(part.SyntaxTree) > LayerOf(file))
                select $"{file.FilePath} uses {type.Name}";
        }
    }

    /// <summary>
    /// Finds where a rule can run code of a higher layer without naming it: by an event, by a delegate that is set from
    /// outside, or by an interface or abstract class that a higher layer implements.
    /// </summary>
    public static IEnumerable<(string Type, string Member, bool IsEvent)> HooksOfRules(Compilation game)
    {
        int rules = Order.IndexOf("Rules");
        var types = game.GetSymbolsWithName(_ => true, SymbolFilter.Type).Cast<INamedTypeSymbol>().ToList();
        var implementedAbove = types.Where(type => LayerOf(type) > rules)
            .SelectMany(type => BasesOf(type).Concat(type.AllInterfaces))
            .Where(type => !BasesOf(type).Any(parent => parent.Name == "EntitySystem")) // The engine runs those, not a rule.
            .Select(type => type.OriginalDefinition).ToHashSet(SymbolEqualityComparer.Default);
        return
            from type in types
            where LayerOf(type) == rules
            from member in type.GetMembers()
            where member.DeclaredAccessibility != Accessibility.Private
            where member is IEventSymbol || IsSettableDelegate(member)
                || ((member.IsAbstract || member.IsVirtual) && !member.IsImplicitlyDeclared && implementedAbove.Contains(type))
            select (type.Name, member.Name, member is IEventSymbol);
    }

    static bool IsSettableDelegate(ISymbol member) =>
        member is IFieldSymbol { IsReadOnly: false, Type.TypeKind: TypeKind.Delegate }
            or IPropertySymbol { SetMethod.IsInitOnly: false, Type.TypeKind: TypeKind.Delegate };

    static IEnumerable<INamedTypeSymbol> BasesOf(INamedTypeSymbol type) =>
        type.BaseType is { } parent ? BasesOf(parent).Append(parent) : [];

    static int LayerOf(INamedTypeSymbol type) => LayerOf(type.DeclaringSyntaxReferences[0].SyntaxTree);

    /// <summary>What lies in no layer counts as the last one, so that no layer can use it.</summary>
    static int LayerOf(SyntaxTree file) => Order.IndexOf(file.FilePath.Split('/')[0]) is >= 0 and var layer ? layer : Order.Count;

    /// <summary>Types, and extension methods, which are used without naming their class.</summary>
    static IEnumerable<string> NamesDeclaredIn(SyntaxTree file) =>
        file.GetRoot().DescendantNodes(node => node is not BaseMethodDeclarationSyntax).Select(node => node switch
        {
            BaseTypeDeclarationSyntax type => type.Identifier.Text,
            DelegateDeclarationSyntax type => type.Identifier.Text,
            MethodDeclarationSyntax { ParameterList.Parameters: [var first, ..] } method
                when first.Modifiers.Any(SyntaxKind.ThisKeyword) => method.Identifier.Text,
            _ => null,
        }).OfType<string>();

    static INamedTypeSymbol? TypeNamedBy(SyntaxNode node, SemanticModel model)
    {
        // A partial class names its other parts by declaring itself.
        if (node is BaseTypeDeclarationSyntax part) return model.GetDeclaredSymbol(part);
        if (node is not SimpleNameSyntax) return null;

        var found = model.GetSymbolInfo(node);
        var symbol = found.Symbol ?? found.CandidateSymbols.FirstOrDefault();
        return symbol as INamedTypeSymbol ?? symbol?.ContainingType;
    }
}
