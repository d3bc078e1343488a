using Engine.Scene;

namespace Vesk.Utils;

/// <summary>The callbacks of the framework and its widgets, named for what they take; GO is a scene object.</summary>
public static class Delegates
{
    public delegate void D();
    public delegate void D_Bool(bool value);
    public delegate void D_BoolBool(bool first, bool second);
    public delegate void D_Float(float value);
    public delegate void D_Int(int value);
    public delegate void D_IntInt(int first, int second);
    public delegate void D_IntBool(int value, bool flag);
    public delegate bool D_Int_Bool(int value);
    public delegate void D_Str(string text);
    public delegate void D_ParamsObj(params object?[] args);
    public delegate void D_GO(SceneObject go);
    public delegate void D_GOInt(SceneObject go, int value);
    public delegate void D_GOIntBool(SceneObject go, int value, bool flag);
    public delegate void D_GOV3Obj(SceneObject go, Vector3 position, object? data);
}
