using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>An image that shows one of several sprites.</summary>
public sealed class MultiImage : Behaviour
{
    [Bound] private Sprite[] m_sprites = [];

    public void SetSprite(int index, bool setNativeSize = false)
    {
        var image = Require<Image>();
        image.Sprite = m_sprites[index];
        if (setNativeSize)
            image.UseNaturalSize();
    }
}
