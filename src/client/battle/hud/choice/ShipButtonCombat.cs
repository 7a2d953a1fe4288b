/*
 * Shows one ship of the choice and passes clicks on it to the owner. The owner calls Prepare on
 * each new copy, then SetSelected whenever the highlight moves.
 */
using System.Globalization;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>The button of a ship that can be chosen in a battle.</summary>
public sealed class ShipButtonCombat : Behaviour
{
    [Bound] private Image m_ship = null!;
    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Label m_level = null!;
    [Bound] private Label m_power = null!;
    [Bound] private SceneObject m_usesGroup = null!;
    [Bound] private Label m_uses = null!;
    [Bound] private SceneObject m_selected = null!;
    [Bound] private Button m_button = null!;
    private SelectShipCombat m_owner = null!;
    private uint m_index;

    public void Prepare(AvailableShipInfo ship, SelectShipCombat owner)
    {
        (m_owner, m_index) = (owner, ship.index);
        // A type without a row leaves the picture and name as the prefab has them, while the
        // numbers are still filled in.
        if (BaseItemRow.GetRow<ShipRow>(ship.type_id) is { } row)
        {
            m_ship.Sprite = ShipIcon.LargeIcon(row);
            m_name.TextID = row.Name;
        }
        m_level.Text = ship.level.ToString(CultureInfo.InvariantCulture);
        m_power.Text = StringUtils.ToStringWithThousandSeparators((long)ship.power_score);
        m_usesGroup.Active = ship.uses_remainingSpecified;
        m_uses.Text = ship.uses_remaining.ToString(CultureInfo.InvariantCulture);
        // The same rule as the owner's IsUsable: no limit, or at least one use left.
        m_button.Interactable = !ship.uses_remainingSpecified || ship.uses_remaining > 0;
        SetSelected(false);
    }

    public void SetSelected(bool selected) => m_selected.Active = selected;

    /// <summary>
    /// Without force, so a click on the ship already selected does nothing.
    /// </summary>
    public void Clicked() => m_owner.SelectShip(m_index, false);
}
