using System.Collections;
using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils;

/// <summary>Pictures from a web address. One that cannot be fetched changes nothing.</summary>
public static class WebPictures
{
    const int MaxBytes = 8 << 20;

    static readonly HttpClient web = new() { MaxResponseContentBufferSize = MaxBytes };

    public static void LoadImageByWWW(this Image image, string url) =>
        Load(image, url, texture => image.Sprite = new(url, texture));

    public static void LoadImageByWWW(this TextureImage image, string url) =>
        Load(image, url, texture => image.Texture = texture);

    static void Load(Graphic target, string url, Action<Texture> show)
    {
        MonoLinker.Instance.StartRoutine(Steps());

        IEnumerator Steps()
        {
            var fetching = Task.Run(async () => Pixels.Decode(await web.GetByteArrayAsync(url)));
            yield return Wait.Until(() => fetching.IsCompleted);
            if (fetching is { IsCompletedSuccessfully: true, Result: { } pixels } && target.Alive())
                show(new PixelTexture(pixels));
        }
    }
}
