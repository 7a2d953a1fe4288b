/*
 * Fills the icon and sound slots of a dialog, hiding an icon's object when there is nothing to
 * show.
 */
using Zorth.Engine;

namespace Zorth.UI;

/// <summary>What the two confirmations do alike.</summary>
internal static class DialogParts
{
    /// <summary>
    /// Indexed by the numeric value of ButtonSfx, so the order must follow that enum.
    /// </summary>
    private static readonly string[] m_buttonSfxEvents = ["ui/ui_select", "ui/ui_purchase"];

    public static void SetIcon(Image? image, Sprite? sprite)
    {
        if (image == null)
            return;
        image.Sprite = sprite;
        image.Object.Active = sprite != null;
    }

    /// <summary>
    /// Root's earlier children are destroyed, so an icon placed here lasts only until the next
    /// call.
    /// </summary>
    public static void SetItemIcon(SceneObject? root, SceneObject? icon)
    {
        if (root == null)
            return;
        root.DestroyChildren();
        root.Active = icon != null;
        if (icon == null)
            return;
        icon.SetParent(root);
        icon.Rect.Fill();
    }

    public static void SetSound(SceneObject button, ButtonSfx sound)
    {
        if (button.TryGet<ButtonSound>(out var player))
            player.Event = m_buttonSfxEvents[(int)sound];
    }
}
