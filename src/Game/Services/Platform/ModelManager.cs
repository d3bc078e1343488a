namespace Thornveil;

/// <summary>One model of each class, made when it is first asked for.</summary>
public sealed class ModelManager : CSharpSingle<ModelManager>
{
    readonly Dictionary<Type, Model> models = [];

    public T GetModel<T>() where T : Model, new()
    {
        if (GetModelWithoutCreate<T>() is { } model) return model;
        model = new T();
        models[typeof(T)] = model;
        return model;
    }

    public T? GetModelWithoutCreate<T>() where T : Model => models.GetValueOrDefault(typeof(T)) as T;
    public bool ContainsModel<T>() where T : Model => models.ContainsKey(typeof(T));

    public void DestroyModel<T>() where T : Model
    {
        if (models.Remove(typeof(T), out var model)) model.Dispose();
    }

    public void Clear()
    {
        foreach (var model in models.Values) model.Dispose();
        models.Clear();
    }

    public override void Dispose()
    {
        Clear();
        base.Dispose();
    }
}
