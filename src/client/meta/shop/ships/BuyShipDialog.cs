/*
 * Offers one ship for sale and reacts when it has arrived. Prepare fills in what depends on the
 * ship alone, while Refresh works out what depends on the player and runs again at each change of
 * resources or captain level. Buy starts the purchase but closes nothing itself. Arrived, called
 * with the new ship, replaces the open dialog by a presentation and a question.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Shops;

/// <summary>Shows a ship's stats, the level that it needs and its price, with a button that buys it.</summary>
public sealed class BuyShipDialog : Dialog
{
    [Bound] private TextLocalizer m_shipName = null!;
    [Bound] private TextLocalizer m_shipDescription = null!;
    [Bound] private ShipIcon m_shipIcon = null!;
    [Bound] private Stat m_health = null!;
    [Bound] private Stat m_speed = null!;
    [Bound] private Stat m_agility = null!;
    [Bound] private Stat m_agilityTurret = null!;
    [Bound] private Stat m_defence = null!;
    [Bound] private Slots m_slots = null!;
    [Bound] private SceneObject m_captainLevelRequirementGroup = null!;
    [Bound] private TextLocalizer m_captainReq = null!;
    [Bound] private ControlGroup m_buyButtonGroup = null!;
    [Bound] private SceneObject m_buyButtonNotification = null!;
    [Bound] private PriceLabel m_buyPriceLabel = null!;
    [Bound] private PiecesBar m_resourceBar = null!;
    /// <summary>
    /// Null until Prepare has run, despite the declared type.
    /// </summary>
    private ShipRow m_ship = null!;

    public static BuyShipDialog Create(ShipRow ship)
    {
        var dialog = GetInstance<BuyShipDialog>(DialogAssets.Require(nameof(BuyShipDialog)));
        dialog.Prepare(ship);
        return dialog;
    }

    private void Prepare(ShipRow ship)
    {
        m_ship = ship;
        m_shipName.SetTextAndArguments(ship.Name);
        m_shipDescription.SetTextAndArguments(ship.Description);
        m_shipIcon.Prepare(ship.ID, null);
        m_health.Prepare(ship.ID, Stat.StatType.HIT_POINTS, 0);
        m_speed.Prepare(ship.ID, Stat.StatType.SPEED, 0);
        m_agility.Prepare(ship.ID, Stat.StatType.AGILITY, 0);
        m_agilityTurret.Prepare(ship.ID, Stat.StatType.TURRET_ANGULAR_VELOCITY, 0);
        m_defence.Prepare(ship.ID, Stat.StatType.DEFENCE, 0);
        m_slots.Prepare(null, ship, null);
        m_captainReq.SetArguments(ship.CaptainRequirement);
        m_buyPriceLabel.Prepare(ShopController.PriceOf(ship), overrideColor: true);
        UIUtils.TogglePSANotice(Object, ship.BuyCurrency, false);
        Refresh();
    }

    protected override void OnEnable()
    {
        this.Listen(ZorthResources.OnChanged, BalanceChanged);
        this.Listen(Captain.OnCaptainLevelChanged, Refresh);
        Refresh();
    }

    private void BalanceChanged(Data.ResourceType.Type type) => Refresh();

    private void Refresh()
    {
        // If OnEnable runs before Prepare, there is no ship yet; Prepare calls Refresh again once
        // it is set.
        if (m_ship == null)
            return;
        // The exact level is enough: a requirement of 5 is met at level 5. The developer switch
        // lifts the requirement, and Buy tests the same switch.
        var hasLevel = Captain.Level >= m_ship.CaptainRequirement || DeveloperMode.ShiptreeUIOpen;
        m_captainLevelRequirementGroup.Active = !hasLevel;
        // The button depends on the level alone. CanHave decides about the notification and
        // doesn't block the button.
        UIUtils.SetInteractable(m_buyButtonGroup, hasLevel);
        m_buyButtonNotification.Active = ShopController.CanHave(m_ship);
        m_resourceBar.Prepare(m_ship);
    }

    public void Buy()
    {
        // With the developer switch on, a cheat message with the ship's ID is sent instead of a
        // normal purchase.
        if (DeveloperMode.ShiptreeUIOpen)
            RealtimeConnection.Send(new Proto.DebugCheatShip { item_id = m_ship.ID });
        else
            ShopController.BuyShip(m_ship);
    }

    /// <summary>Called when the player has got a ship. If this dialog was open for it, replaces it by one that presents the ship, and by a question whether to make it the active one.</summary>
    public static void Arrived(InventoryShip ship)
    {
        // Does nothing if no purchase dialog is found, or if it shows another ship than the one
        // that arrived.
        if (DialogManager.Instance?.FindDialog(dialog => dialog is BuyShipDialog) is not BuyShipDialog question || question.m_ship.ID != ship.TypeID)
            return;
        question.Pop();
        var board = ConfirmationDialog.Create();
        board.SetTitle("MT_EQUIP_SHIP");
        board.SetText("MI_EQUIP_SHIP");
        board.SetButtonText("MB_BOARD_SHIP");
        // Runs only once the player agrees, which can be long after the arrival, so the manager
        // and the inventory are looked up anew.
        board.SetOk(() =>
        {
            DialogManager.Instance?.PopAllDialogs();
            // The ship may no longer exist by now.
            if (InventoryController.Instance is { } inventory && inventory.Items.GetValueOrDefault(ship.TemporaryID) is InventoryShip own)
                inventory.ChooseShip(own.Context);
            Doors.Open("shipyard");
        });
        var presentation = NewShipDialog.Create(ship.ShipData);
        // Has to be shown before the question is inserted, because the question's place is derived
        // from the presentation's index. A negative index, such as -1, would become 0.
        presentation.Show();
        // The question comes after the dialog that presents the ship.
        DialogManager.Instance.InsertDialog(Math.Max(0, DialogManager.Instance.DialogIndex(presentation.Object)), board);
    }
}
