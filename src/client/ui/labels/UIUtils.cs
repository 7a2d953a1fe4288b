using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Ui;

public static class UIUtils
{
    private const string CompositeTag = "CompoSprite";

    /// <summary>Enables a group of controls, or greys it out and lets it ignore pointers.</summary>
    public static void SetInteractable(ControlGroup group, bool enabled)
    {
        group.Opacity = enabled ? 1 : 0.4f;
        group.TakesPointers = enabled;
        group.Interactable = enabled;
    }

    /// <summary>Shows a sprite, or a template made of several layers, by its name. Returns false if there is neither.</summary>
    public static bool SetSprite(Image image, string? name)
    {
        image.Enabled = true;
        image.Sprite = null;
        foreach (var child in image.Object.Children.Where(child => child.Tag == CompositeTag).ToArray())
            child.Destroy();
        if (string.IsNullOrEmpty(name))
            return false;
        if (SceneAssets.Get<Sprite>(name) is { } sprite)
        {
            image.Sprite = sprite;
            return true;
        }
        if (Content.Load<SceneObject>(name) is not { } template)
            return false;
        image.Enabled = false;
        var layers = template.CopyDetached();
        layers.Tag = CompositeTag;
        layers.SetParent(image.Object);
        layers.Rect.Fill();
        return true;
    }

    /// <summary>Shows or hides the payment notice below an object: it belongs to prices in money and in resources that can be bought for money.</summary>
    public static void TogglePSANotice(SceneObject root, ResourceType.Type resource, bool isIAP)
    {
        if (root.GetInChildren<PSANoticeButton>(true) is { } notice)
        {
            notice.Object.Active = isIAP || ZorthResources.HasPaidPart(resource);
        }
    }
}
