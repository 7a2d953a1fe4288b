/*
 * Fits a supplied picture into its frame through Prepare, then waits for a click, which runs the
 * callback, or for closing, which doesn't; both destroy the popup.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Client.Adverts;

/// <summary>Shows a picture that the advert service supplies, in front of the harbour.</summary>
public sealed class CrossPromoPopup : Behaviour
{
    public delegate void OnContentClicked();

    [Bound] private Picture m_rawImage = null!;
    private OnContentClicked? m_onContentClicked;

    protected override void OnEnable() => this.TakeKeys();

    protected override void OnUpdate()
    {
        if (ScreenKeys.UseEscape(this))
            OnCloseButtonPressed();
    }

    /// <summary>False if the bytes are no picture.</summary>
    public bool Prepare(byte[] rawImageData, OnContentClicked? onContentClicked)
    {
        if (Texture.FromFile(rawImageData) is not { } texture)
            return false;
        m_rawImage.Texture = texture;
        var frame = m_rawImage.Object.Rect;
        var size = new Vector2(texture.Width, texture.Height);
        // The smaller ratio keeps the whole picture inside the frame without distortion: a 400x400
        // picture in an 800x600 frame gets min(2, 1.5) = 1.5 and becomes 600x600. The frame itself
        // shrinks to that size.
        frame.SizeDelta = size * MathF.Min(frame.SizeDelta.X / size.X, frame.SizeDelta.Y / size.Y);
        m_onContentClicked = onContentClicked;
        return true;
    }

    public void OnContentPressed()
    {
        m_onContentClicked?.Invoke();
        Object.Destroy();
    }

    public void OnCloseButtonPressed() => Object.Destroy();
}
