using Engine.Graphics;
using Engine.Interface;
using Engine.Scene;

namespace Vesk.Utils.Components;

/// <summary>Lays a picture over a button, and a dot on its middle, while it is pressed.</summary>
public sealed class UIButtonPressHighlight : Behaviour, IPressHandler, IHoverHandler
{
    /// <summary>Takes the place of the button's own picture, if set.</summary>
    public Sprite? normalSprite;

    public Sprite? pressedSprite, dotSprite;

    Image? pressedOverlay, dotOverlay;

    public void OnPointerDown(PointerEvent pointer) => Show(pressed: true);
    public void OnPointerUp(PointerEvent pointer) => Show(pressed: false);
    public void OnPointerEnter(PointerEvent pointer) { }
    public void OnPointerExit(PointerEvent pointer) => Show(pressed: false);

    protected override void OnStart()
    {
        if (normalSprite is not null) Object.Get<Image>()?.Sprite = normalSprite;
        pressedOverlay = Overlay("pressed", pressedSprite);
        pressedOverlay?.Box.Stretch();
        dotOverlay = Overlay("dot", dotSprite);
        dotOverlay?.FitToPicture();
        Show(pressed: false);
    }

    protected override void OnDisable() => Show(pressed: false);

    Image? Overlay(string name, Sprite? sprite)
    {
        if (sprite is null) return null;
        var image = (Object.Find(name) ?? new(name, Object) { Layer = Object.Layer }).GetOrAdd<Image>();
        image.Sprite = sprite;
        return image;
    }

    void Show(bool pressed)
    {
        pressedOverlay?.Object.Active = pressed;
        dotOverlay?.Object.Active = pressed;
    }
}
