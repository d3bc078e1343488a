namespace Engine.Animation;

public abstract partial class Tween
{
    public static Tween To(float from, float to, float seconds, Action<float> set) => To(() => from, to, seconds, set);

    /// <summary>The overloads with a getter read their start when the delay is over, and only once.</summary>
    public static Tween To(Func<float> from, float to, float seconds, Action<float> set) =>
        new Value<float>(from, to, seconds, set, float.Lerp);

    public static Tween To(Func<Vector2> from, Vector2 to, float seconds, Action<Vector2> set) =>
        new Value<Vector2>(from, to, seconds, set, Vector2.Lerp);

    public static Tween To(Func<Vector3> from, Vector3 to, float seconds, Action<Vector3> set) =>
        new Value<Vector3>(from, to, seconds, set, Vector3.Lerp);

    public static Tween To(Func<Color> from, Color to, float seconds, Action<Color> set) =>
        new Value<Color>(from, to, seconds, set, Color.Lerp);

    /// <summary>Changes nothing; it only waits and then calls.</summary>
    public static Tween After(float seconds, Action action) => To(0, 1, seconds, _ => { }).OnComplete(action);

    sealed class Value<T>(Func<T> start, T to, float seconds, Action<T> set, Func<T, T, float, T> mix) : Tween where T : struct
    {
        T? from;

        public override float Duration => seconds;

        private protected override void Show(float share)
        {
            from ??= start();
            set(share >= 1 ? to : mix(from.Value, to, Ease.At(share)));
        }
    }
}
