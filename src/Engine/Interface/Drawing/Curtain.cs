using Engine.Scene;

namespace Engine.Interface;

/// <summary>
/// Promises that the picture on its node is opaque and fills the canvas. Unless it is fading, nothing behind it is drawn:
/// without a GPU, whole layers of pixels are what a frame costs.
/// </summary>
public sealed class Curtain : Behaviour;
