/*
 * Draws one chest of the shop from two sources: the table row gives picture, size and texts, and
 * the server's chest gives price and availability. ShopUI calls Prepare again on the same item
 * after each update, so Prepare has to set every part anew. A click uses the icon that the last
 * Prepare made, but the dialog asks ShopController for the terms by id.
 */
using System.Numerics;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;
using Chest = Zorth.Proto.Gacha;

namespace Zorth.Client.Meta.Shops;

/// <summary>A chest in the shop, with its price or when it can be opened.</summary>
public sealed class GachaItem : Behaviour
{
    [Bound] private SceneObject m_iconRoot = null!;
    [Bound] private PriceLabel m_price = null!;
    [Bound] private CountdownTimer m_countdownTimer = null!;
    [Bound] private SceneObject m_countdownText = null!;
    [Bound] private SceneObject m_button = null!;
    [Bound] private SceneObject m_freeButton = null!;
    [Bound] private SceneObject m_notification = null!;
    [Bound] private SceneObject m_rays = null!;
    [Bound] private List<Graphic> m_light = [];
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private TextLocalizer m_type = null!;
    [Bound] private TextLocalizer m_description = null!;
    private GachaUIDescriptionRow m_gachaUIDescription = null!;
    private BaseItemIcon? m_icon;

    /// <summary>
    /// Needs a Prepare before it, as it reads the row stored there.
    /// </summary>
    public uint GachaID => m_gachaUIDescription.ID;

    public void Prepare(GachaUIDescriptionRow description, Chest gacha)
    {
        m_gachaUIDescription = description;
        Object.Name = $"Gacha ({description.ID})";
        m_iconRoot.DestroyChildren();
        m_icon = BaseItemIcon.Create(description.BoxID);
        // Without an icon the texts and price still appear, but OnClicked does nothing.
        if (m_icon != null)
        {
            m_icon.DisableDragging();
            m_icon.SetClickAction(OnClicked);
            m_icon.ShowPictureOnly();
            // A SizeMultiplier of 1.4 makes the icon 1.4 times as high as its root, from the
            // bottom edge up, and 20 units wider on each side; 1 fits the root exactly.
            m_icon.FillInto(m_iconRoot);
            // Large chests grow upwards.
            var rect = m_icon.Object.Rect;
            (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (Vector2.Zero, new Vector2(1, description.SizeMultiplier), new Vector2(0.5f, 0));
            (rect.OffsetMin, rect.OffsetMax) = (new Vector2(-50 * (description.SizeMultiplier - 1), 0), new Vector2(50 * (description.SizeMultiplier - 1), 0));
            foreach (var light in m_light)
                light.Colour = ZorthColors.Rarity(m_icon.BaseItemData.Rarity) with { A = light.Colour.A };
        }
        m_name.TextID = description.Name;
        m_type.TextID = description.Type;
        m_type.Text.Colour = ZorthColors.ForText(description.TypeColour ?? Colour.White);
        m_description.TextID = description.Description;

        var isFree = ShopController.IsFree(gacha);
        // Lets the countdown show on a chest that is already available. Without a connection the
        // comparison with null is false, so no countdown is added.
        var isLater = gacha is { available_atSpecified: true, first_level_freeSpecified: true, first_level_free: true } && RealtimeConnection.Instance?.Frame.Id < gacha.available_at;
        // PriceOf turns a missing price into 0, so such a chest is shown as free too.
        m_price.Prepare(ShopController.PriceOf(gacha), overrideColor: true, showZeroAsFree: true);
        // An unavailable chest has neither button. An available one has the normal button at a
        // price of 50, say, and the free button with its notification at 0.
        m_button.Active = gacha.available && !isFree;
        m_freeButton.Active = m_notification.Active = gacha.available && isFree;
        m_rays.Active = gacha.available;
        m_countdownText.Active = !gacha.available;
        m_countdownTimer.Object.Active = !gacha.available || isLater;
        if (m_countdownTimer.Object.Active)
            m_countdownTimer.TargetFrame = gacha.available_at;
    }

    /// <summary>Opens the dialog that shows the contents with their odds, and the price.</summary>
    public void OnClicked()
    {
        if (m_icon is BoxIcon box)
            BoxInfoDialog.Create(box, ItemInfoDialog.Mode.Gacha, () => ShopController.TermsOf(GachaID)).Show();
    }
}
