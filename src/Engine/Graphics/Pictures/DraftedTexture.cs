namespace Engine.Graphics;

/// <summary>
/// A wide picture of the interface, which has two pixels for each unit of the canvas. A window of the design height shows
/// only one, so it goes to the GPU at half its size, in a quarter of the memory. A taller window has it replaced by the
/// whole picture as soon as that is decoded.
/// </summary>
sealed class DraftedTexture(int width, int height, Task<Pixels> draft, Func<Pixels> decode)
    : Texture(width, height, Sampling.Picture)
{
    Task<Pixels>? draft = draft, whole;
    bool isWhole;

    private protected override void Create()
    {
        isWhole = draft is null;
        Replace(draft?.Result ?? decode());
        draft = null;
    }

    private protected override void Refresh()
    {
        if (isWhole || Screen.Height <= Screen.DesignHeight) return;
        whole ??= Task.Run(decode);
        if (!whole.IsCompleted) return;

        Replace(whole.Result);
        MakeMipmaps();
        whole = null;
        isWhole = true;
    }
}
