using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Thornveil.Tests;

/// <summary>Finds the statics that can change, and what is wrong with how they are declared.</summary>
static class StaticsCheck
{
    /// <summary>Lines such as "Tips.count is not declared".</summary>
    public static IEnumerable<string> Faults(Compilation game) =>
        from member in StaticMembers(game)
        where CanChange(member)
        let fault = FaultOf(member)
        where fault is not null
        select $"{member.ContainingType.Name}.{member.Name} {fault}";

    /// <summary>Places that ask whether an <c>Instance</c> is there, although it is declared never to be null.</summary>
    public static IEnumerable<string> DoubtedInstances(Compilation game) =>
        from file in game.SyntaxTrees
        from access in file.GetRoot().DescendantNodes().OfType<MemberAccessExpressionSyntax>()
        where access.Name.Identifier.Text == "Instance" && IsTestedForNull(access)
        where game.GetSemanticModel(file).GetSymbolInfo(access).Symbol is IPropertySymbol property
            && DeclarationOf(property) is PropertyDeclarationSyntax { Type: not NullableTypeSyntax }
        select $"{file.FilePath}: {access}";

    /// <summary>Those that hide a null behind an exclamation mark.</summary>
    public static IEnumerable<string> LyingInstances(Compilation game) =>
        from property in StaticMembers(game).OfType<IPropertySymbol>()
        where property.Name == "Instance"
        let declaration = (PropertyDeclarationSyntax)DeclarationOf(property)!
        let value = (declaration.ExpressionBody?.Expression ?? declaration.Initializer?.Value)?.ToString() ?? ""
        where declaration.Type is not NullableTypeSyntax && value.EndsWith('!')
        select $"{property.ContainingType.Name}.Instance";

    static IEnumerable<ISymbol> StaticMembers(Compilation game) =>
        game.GetSymbolsWithName(_ => true, SymbolFilter.Type).OfType<INamedTypeSymbol>()
            .SelectMany(type => type.GetMembers()).Where(member => member is { IsStatic: true, IsImplicitlyDeclared: false });

    static bool CanChange(ISymbol member) => member switch
    {
        IEventSymbol => DeclarationOf(member) is VariableDeclaratorSyntax,
        IFieldSymbol field => !field.IsConst && (!field.IsReadOnly || IsContainer(field.Type, InitialValueOf(field))),
        IPropertySymbol property => HasBackingField(property)
            && (!IsReadOnly(property) || IsContainer(property.Type, InitialValueOf(property))),
        _ => false,
    };

    static string? FaultOf(ISymbol member)
    {
        var mark = MarkOn(member) ?? MarkOn(member.ContainingType);
        if (mark is null) return "is not declared";

        bool getsDefault = mark.AttributeClass!.Name.StartsWith("Reset") && mark.ConstructorArguments is [{ IsNull: true }];
        if (!getsDefault) return null;
        if (!IsReadOnly(member)) return InitialValueOf(member) is null ? null : "would not get its first value back";
        if (MarkOn(member) is null) return "needs a mark of its own";

        var type = (member as IFieldSymbol)?.Type ?? ((IPropertySymbol)member).Type;
        return type.GetMembers("Clear").IsEmpty ? "cannot be cleared" : null;
    }

    static AttributeData? MarkOn(ISymbol symbol) =>
        symbol.GetAttributes().FirstOrDefault(mark => mark.AttributeClass?.Name is "ResetWithGameAttribute" or "CacheAttribute");

    /// <summary>What begins empty is there to be filled; what begins with its rows is a table.</summary>
    static bool IsContainer(ITypeSymbol type, ExpressionSyntax? initialValue) => initialValue switch
    {
        CollectionExpressionSyntax { Elements: [] } => type is not IArrayTypeSymbol,
        ArrayCreationExpressionSyntax { Initializer: null } => true,
        BaseObjectCreationExpressionSyntax { Initializer: null } made => type.IsReferenceType && HoldsState(type, made),
        _ => false,
    };

    static bool HoldsState(ITypeSymbol type, BaseObjectCreationExpressionSyntax made) =>
        type.GetMembers("Clear").Any() || (made.ArgumentList?.Arguments is null or [] && !type.IsRecord
            && type.Locations[0].IsInSource && type.GetMembers().Any(member => member is IFieldSymbol { IsStatic: false }));

    static bool IsReadOnly(ISymbol member) => member is IFieldSymbol { IsReadOnly: true }
        || (member is IPropertySymbol property && BackingFieldOf(property) is { IsReadOnly: true });

    static bool HasBackingField(IPropertySymbol property) => BackingFieldOf(property) is not null;

    static IFieldSymbol? BackingFieldOf(IPropertySymbol property) => property.ContainingType.GetMembers().OfType<IFieldSymbol>()
        .FirstOrDefault(field => SymbolEqualityComparer.Default.Equals(field.AssociatedSymbol, property));

    static SyntaxNode? DeclarationOf(ISymbol member) => member.DeclaringSyntaxReferences.FirstOrDefault()?.GetSyntax();

    static ExpressionSyntax? InitialValueOf(ISymbol member) =>
        DeclarationOf(member)?.ChildNodes().OfType<EqualsValueClauseSyntax>().FirstOrDefault()?.Value;

    static bool IsTestedForNull(ExpressionSyntax value) => value.Parent switch
    {
        ConditionalAccessExpressionSyntax access => access.Expression == value,
        IsPatternExpressionSyntax test => test.Pattern.ToString().Replace("not ", "") is var pattern
            && (pattern == "null" || pattern.StartsWith("{ }")),
        BinaryExpressionSyntax test => test.IsKind(SyntaxKind.CoalesceExpression) ? test.Left == value
            : test.Right.IsKind(SyntaxKind.NullLiteralExpression),
        _ => false,
    };
}
