/*
 * Fills a dialog with a ship's present and next level and starts the purchase of that level.
 * Create calls Prepare once; later item updates and changes of the captain's level lead back to it
 * through Refresh. Upgrade hands the ship to InventoryController, and an item update for the same
 * ship then refills the dialog or, at the top level, closes it.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shipyard;

/// <summary>Shows what a ship's next level brings and costs, with a button that buys it.</summary>
public sealed class UpgradeShipDialog : Dialog
{
    [Bound] private TextLocalizer m_shipName = null!;
    [Bound] private TextLocalizer m_shipDescription = null!;
    [Bound] private ShipIcon m_shipIcon = null!;
    [Bound] private Stat m_healthOld = null!;
    [Bound] private Stat m_healthNew = null!;
    [Bound] private ControlGroup m_levelUpGroup = null!;
    [Bound] private PriceLabel m_levelUpPriceLabel = null!;
    [Bound] private SceneObject m_captainLevelRequirementGroup = null!;
    [Bound] private TextLocalizer m_captainReq = null!;
    private InventoryShip? m_ship;

    public static UpgradeShipDialog Create(InventoryShip ship)
    {
        var dialog = GetInstance<UpgradeShipDialog>(DialogAssets.Require(nameof(UpgradeShipDialog)));
        dialog.Prepare(ship);
        return dialog;
    }

    public void Prepare(InventoryShip ship)
    {
        m_ship = ship;
        var row = ship.ShipData;
        var levels = ShipLevelRow.GetLevelsForShip(row.IDText);
        // Single throws unless exactly one row matches, so the ship must be below its top level:
        // at level 3, rows for 3 and 4 must exist.
        var (now, next) = (levels.Single(level => level.Level == ship.Level), levels.Single(level => level.Level == ship.Level + 1));
        m_shipName.SetTextAndArguments(row.Name);
        m_shipDescription.SetTextAndArguments(row.Description);
        m_shipIcon.Prepare(row.ID, ship.Level);
        m_healthOld.Prepare(ship, Stat.StatType.HIT_POINTS);
        m_healthNew.Prepare(ship, Stat.StatType.HIT_POINTS, InventoryShip.XPForLevel(ship.Level + 1));
        var isLocked = Captain.Level < next.MinCaptainLevel;
        UIUtils.SetInteractable(m_levelUpGroup, !isLocked);
        m_captainLevelRequirementGroup.Active = isLocked;
        m_captainReq.SetArguments(next.MinCaptainLevel);
        // The price stands in the present level's row but the captain's level in the next one's:
        // going from 3 to 4 costs what row 3 says and needs what row 4 says.
        m_levelUpPriceLabel.Prepare(now.UpgradeCost, now.UpgradeCurrency, overrideColor: true);
        UIUtils.TogglePSANotice(Object, now.UpgradeCurrency, false);
    }

    public void Refresh()
    {
        if (m_ship is { IsMaxLevel: false } ship)
            Prepare(ship);
    }

    protected override void OnEnable()
    {
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        if (IsBeingRestored)
            Refresh();
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        // Without a ship the right side is null and matches no id, so m_ship is set in the lines
        // below.
        if (item.TemporaryID != m_ship?.TemporaryID)
            return;
        if (!m_ship.IsMaxLevel)
            Refresh();
        else
            Pop();
    }

    public void Upgrade()
    {
        if (m_ship is not { } ship)
            return;
        // Read before LevelUp, since an item update can run Prepare and overwrite both stats
        // before the callback uses them.
        var (level, before, after) = (ship.Level, m_healthOld.FinalValue, m_healthNew.FinalValue);
        InventoryController.Instance?.LevelUp(ship, () => ShipLevelUpDialog.Create(ship, level, before, after).Show());
    }
}
