/*
 * Builds the message that refuses a fitting, with a picture of the thing and, for some reasons, of
 * a slot or a rival item. Refuse picks the reason from the kind of icon and shows the dialog
 * itself; the Prepare methods only fill the dialog and return it, so their caller has to call
 * Show. They all go through the Fill overload without a category, which resets both picture areas.
 * Anything placed in the slot area must therefore be added after that call.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Items;

/// <summary>Explains why a thing can't be fitted where the player dropped it.</summary>
public sealed class ShipyardErrorDialog : Dialog
{
    [Bound] private TextLocalizer m_title = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject m_slotRoot = null!;
    [Bound] private SceneObject m_itemRoot = null!;

    public static ShipyardErrorDialog Create() => GetInstance<ShipyardErrorDialog>(DialogAssets.Require(nameof(ShipyardErrorDialog)));

    /// <summary>Shows the reason that applies to a kind of thing. Perks and pieces can never be fitted to a ship.</summary>
    /// <param name="prepareItem">Fills the dialog for an item of the given slot category.</param>
    public static void Refuse(BaseItemIcon icon, Func<ShipyardErrorDialog, string, ShipyardErrorDialog> prepareItem)
    {
        // Other icons, such as those of boxes and ships, and items whose row has no slot category
        // match no case, so no dialog appears.
        switch (icon)
        {
            case ItemIcon { ItemData.SlotCategory: { } category }: prepareItem(Create(), category).Show(); break;
            case PieceIcon: Create().PrepareCannotEquipPiece(icon).Show(); break;
            case PerkIcon: Create().PrepareCannotEquipPerk(icon).Show(); break;
        }
    }

    /// <summary>
    /// Common base of all reasons. The two Fill overloads differ in their third argument: the icon
    /// here, a slot category in the other.
    /// </summary>
    private ShipyardErrorDialog Fill(string title, string text, BaseItemIcon icon, params object?[] arguments)
    {
        m_title.SetTextAndArguments(title);
        m_text.SetTextAndArguments(text, arguments);
        m_slotRoot.DestroyChildren();
        m_itemRoot.DestroyChildren();
        // Hidden by default, so that reasons without a slot show only the thing; callers that have
        // something to show turn it on again.
        m_slotRoot.Active = false;
        // An owned thing is drawn with its own data, such as an item's level and perks, otherwise
        // only its type is drawn.
        Show(icon.Item is { } item ? BaseItemIcon.Create(item) : BaseItemIcon.Create(icon.TypeID), m_itemRoot);
        return this;
    }

    /// <summary>
    /// A null icon, from a kind that has none, leaves the place empty.
    /// </summary>
    private static void Show(BaseItemIcon? icon, SceneObject place)
    {
        if (icon == null)
            return;
        icon.DisableDragging();
        icon.SetClickAction(null);
        icon.FillInto(place);
    }

    /// <summary>
    /// Expects channels from 0 to 1 and drops the opacity. The cast cuts off fractions: 0.5 gives
    /// 127.5, then 127, written as 7f. A channel above 1 could yield three digits and break the
    /// markup.
    /// </summary>
    private static string Hex(Colour colour) => string.Create(System.Globalization.CultureInfo.InvariantCulture, $"#{(int)(colour.R * 255):x2}{(int)(colour.G * 255):x2}{(int)(colour.B * 255):x2}");

    /// <summary>The name of a slot type's colour and the colour in markup; the texts use both to name the type.</summary>
    private static (LocalizedText Name, string Colour) ColourOf(SlotTypeRow? row) => (new LocalizedText(row?.ColourName), Hex(row?.ColourNameColour ?? Colour.White));

    /// <summary>
    /// Adds a sample slot of the category to the message. The points, if given, go to that slot,
    /// and isGrey shows it as not interactable.
    /// </summary>
    private ShipyardErrorDialog Fill(string title, string text, string category, int? points, bool isGrey, BaseItemIcon icon, params object?[] more)
    {
        var row = SlotTypeRow.Get(category);
        var (name, colour) = ColourOf(row);
        // Name and colour come first among the text's arguments and the extra ones follow, so the
        // text for slot points receives name, colour, required, free in that order.
        Fill(title, text, icon, [name, colour, .. more]);
        // An unknown category still gets its message, with white as the colour, but no slot
        // picture.
        if (row == null)
            return this;
        m_slotRoot.Active = true;
        var slot = ItemSlot.Create(row, m_slotRoot, points);
        // The slot is only an illustration and must not react to input.
        slot.Enabled = false;
        slot.Object.Rect.Fill();
        if (isGrey)
            UIUtils.SetInteractable(slot.Object.GetOrAdd<ControlGroup>(), false);
        return this;
    }

    public ShipyardErrorDialog PrepareSlotsFull(string category, BaseItemIcon icon) => Fill("MT_OUT_OF_SLOT_POINTS", "MI_ERROR_SLOTS_FULL", category, null, true, icon);

    /// <summary>
    /// The required points are used twice: as the number on the sample slot and as an argument of
    /// the text.
    /// </summary>
    public ShipyardErrorDialog PrepareSlotPointsFull(string category, int required, int free, BaseItemIcon icon) =>
        Fill("MT_OUT_OF_SLOT_POINTS", "MI_ERROR_SLOT_POINTS", category, required, false, icon, required, free);

    public ShipyardErrorDialog PrepareSlotIncompatible(string category, BaseItemIcon icon) => Fill("MT_INCOMPATIBLE_SLOT", "MI_ERROR_SLOT_INCOMPATIBLE", category, null, false, icon);

    public ShipyardErrorDialog PrepareCannotEquipPiece(BaseItemIcon icon) => Fill("MT_INCOMPATIBLE_SLOT", "MI_ERROR_CANNOT_EQUIP_PIECE", icon);

    public ShipyardErrorDialog PrepareCannotEquipPerk(BaseItemIcon icon) => Fill("MT_INCOMPATIBLE_SLOT", "MI_ERROR_CANNOT_EQUIP_PERK", icon);

    public ShipyardErrorDialog PrepareCannotFitUniquePerk(BaseItemIcon icon) => Fill("MT_INCOMPATIBLE_SLOT", "MI_ERROR_CANNOT_FIT_UNIQUE_PERK", icon);

    /// <summary>Explains that the two kinds of shield exclude each other, and shows the other kind.</summary>
    public ShipyardErrorDialog PrepareChargeBackReflectiveExclusive(BaseItemIcon icon)
    {
        Fill("MT_INCOMPATIBLE_SLOT", "CHARGEBACK_REFLECTIVE_EXCLUSIVE", icon);
        // The picture shows the opposite kind: a charge-back shield gets the reflecting one.
        // Everything else, including an icon whose data is not an ItemRow, gets the charge-back
        // one.
        var other = InventoryItem.IsChargeBackShieldPassive(icon.BaseItemData as ItemRow) ? "SHIELD_REFLECT_R1_E1" : "SHIELD_CHARGE_BACK_R1_E1";
        // If the tables lack that row, the slot area stays hidden and the text stands alone.
        if (BaseItemRow.GetRow<ItemRow>(other) is { } row)
        {
            m_slotRoot.Active = true;
            Show(ItemIcon.Create(row), m_slotRoot);
        }
        return this;
    }
}
