using Zorth.Engine;

namespace Zorth.Client.Adverts;

/// <summary>Shows a picture that the advert service supplies, in front of the harbour.</summary>
public sealed class CrossPromoPopup : Behaviour
{
    public delegate void OnContentClicked();

    [Bound] private Picture m_rawImage = null!;
    private OnContentClicked? m_onContentClicked;

    /// <summary>False if the bytes are no picture.</summary>
    public bool Prepare(byte[] rawImageData, OnContentClicked? onContentClicked)
    {
        if (Texture.FromFile(rawImageData) is not { } texture)
            return false;
        m_rawImage.Texture = texture;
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
