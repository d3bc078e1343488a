namespace Engine.Resources;

/// <summary>Compiled only when it is called: for generic code that names a great deal which few of its forms ever run.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class NotPrecompiledAttribute : Attribute;
