/*
 * CombatTick drives everything: it works out the cap for the player's ship, creates the display
 * under the buff strip when first needed, and then updates or hides it. The cap comes from three
 * sources, namely the fitted items, the skills in battle and the ship itself, and the largest
 * counts. The stored damage comes from the ship alone.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the damage that the charge-back shield of the player's ship has stored. It is shown while such a shield is fitted or something is stored.</summary>
public sealed class ChargeBackShieldDisplay : SingletonBehaviour<ChargeBackShieldDisplay>
{
    private const string Template = "ChargeBackShield";
    private const float Nothing = 1e-4f;
    private const float UsualCap = 255;

    [Bound] private Label m_valueText = null!;
    [Bound] private Image m_bg = null!;
    /// <summary>
    /// -1 can't equal a rounded amount of zero or more, so the first update writes the text.
    /// </summary>
    private int m_shownStored = -1, m_shownCap = -1;

    /// <summary>Creates, updates or hides the display. Called once a frame, after the ships were updated.</summary>
    public static void CombatTick()
    {
        if (InstanceController.Instance is not { } instance)
            return;
        if (instance.CurrentPlayerBoat is { } boat && !PlayedMap.PlayerIsObserver && TryComputeChargeBackHud(boat, out _, out var cap))
        {
            // The display is created only once there is something to show, and only if the strip
            // exists to hold it. Otherwise the next tick tries again.
            if (Instance == null && BuffStrip.Instance is { } strip && ResourcesCache.Load<SceneObject>(Template)?.CopyDetached("ChargeBackShield") is { } made)
            {
                made.SetParent(strip.BuffIcons);
                made.MoveFirst();
                made.Active = true;
            }
            Instance?.ApplyShownAndUpdate(boat, cap);
        }
        else
        {
            Instance?.ApplyHidden();
        }
    }

    public static bool TryComputeChargeBackHud(Boat boat, out float fittedCap, out float displayCap)
    {
        var fitted = CapInInventory(boat);
        var carried = CapOfSkills();
        // The larger and not the sum, so a shield that is found both as an item and as a skill
        // counts once.
        fittedCap = Math.Max(fitted ?? 0, carried ?? 0);
        displayCap = Math.Max(fittedCap, boat.ChargeBackCap);
        // Null means that no shield was found, which differs from a shield with a cap of 0: the
        // latter still shows the display.
        if (fitted == null && carried == null && boat.ChargeBackCap <= Nothing && boat.ChargeBackStored <= Nothing)
            return false;
        // Damage can be stored with no known cap. With 40 stored the cap becomes 40 and the
        // display reads 40 / 40; the minimum of 1 applies to smaller amounts.
        if (displayCap <= Nothing && boat.ChargeBackStored > Nothing)
            displayCap = Math.Max(boat.ChargeBackStored, 1);
        return true;
    }

    /// <summary>
    /// Finds the context of the ship by its type, or else takes the active ship, and then adds up
    /// the shields fitted in that context. If several ships match, the last one counts.
    /// </summary>
    private static float? CapInInventory(Boat boat)
    {
        if (InventoryController.Instance is not { } inventory)
            return null;
        var context = InventoryItemBase.Nowhere;
        foreach (var item in inventory.Items.Values)
        {
            if (item is { Context: >= 0 and < 0xFFFF, Index: InventoryItemBase.ShipItself } && item.TypeID == boat.ShipRow.ID)
                context = item.Context;
        }
        if (context == InventoryItemBase.Nowhere)
            context = inventory.ActiveShip;
        if (context == InventoryItemBase.Nowhere)
            return null;
        float? cap = null;
        foreach (var item in inventory.Items.Values)
        {
            if (item.Context == context && item.Index is not (InventoryItemBase.Grid or InventoryItemBase.ShipItself)
                && item is InventoryItem { ItemData: var row } shield && InventoryItem.IsChargeBackShieldPassive(row))
                // Two of them store twice as much.
                cap = (cap ?? 0) + (row.ChargeBackCap > 0 ? ItemSystem.ChargeBackCapStat(shield).FinalValue : EffectiveChargeBackCap(row));
        }
        return cap;
    }

    /// <summary>
    /// Unlike the items, several shields among the skills do not add up: the largest counts.
    /// </summary>
    private static float? CapOfSkills()
    {
        float? cap = null;
        if (CombatSkills.Instance is not { } skills)
            return cap;
        for (var i = 0; i < skills.Skills.Count; i++)
        {
            if (BaseItemRow.GetRow<ItemRow>(skills.Skills[i].Dynamic.item_type_id) is { } row && InventoryItem.IsChargeBackShieldPassive(row))
                cap = Math.Max(cap ?? 0, EffectiveChargeBackCap(row));
        }
        return cap;
    }

    public static float EffectiveChargeBackCap(ItemRow? row)
    {
        if (row == null)
            return 0;
        var (store, cap) = (row.ChargeBackStore ?? 0, row.ChargeBackCap ?? 0);
        // A cap of its own comes first. A row that stores damage or is such a shield but has no
        // cap gets 255, and another row 0.
        return cap > 0 ? cap : store > 0 || InventoryItem.IsChargeBackShieldPassive(row) ? UsualCap : 0;
    }

    public void ApplyShownAndUpdate(Boat boat, float cap)
    {
        SetVisible(true);
        var (stored, most) = ((int)MathF.Round(boat.ChargeBackStored, MidpointRounding.AwayFromZero), (int)MathF.Round(cap, MidpointRounding.AwayFromZero));
        // Compares the rounded values, so the text is built only when it would change. Building it
        // also stores the new values in the fields.
        if (stored != m_shownStored || most != m_shownCap)
            m_valueText.Text = $"{m_shownStored = stored} / {m_shownCap = most}";
        // Uses the exact values, so the bar moves between whole numbers too. The check avoids a
        // division by zero.
        m_bg.Fill = cap <= Nothing ? 0 : Math.Clamp(boat.ChargeBackStored / cap, 0, 1);
    }

    public void ApplyHidden() => SetVisible(false);

    public void SetVisible(bool visible) => Object.Active = visible;
}
