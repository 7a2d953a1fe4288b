using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Match;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Battle.Hud;

/// <summary>Asks whether to return to the harbour or to join the next battle.</summary>
public sealed class LeaveInstanceDialog : Behaviour
{
    [Bound] private SceneObject m_nextBattleButton = null!;
    [Bound] private TextLocalizer m_text = null!;

    protected override void OnEnable()
    {
        this.TakeKeys();
        m_nextBattleButton.Active = PlayedMap.ArenaRules.MatchType() is Match.RANKED or Match.CASUAL && Doors.Exists("queue");
        m_text.TextID = InstanceController.Instance?.CurrentPlayerBoat is { Dead: false } ? "MI_LEAVE_BATTLE" : "MI_LEAVE_BATTLE_SUNK";
        SelectShipCombat.Instance?.ActivateShipSelectionDialog(false);
    }

    protected override void OnUpdate()
    {
        if (ScreenKeys.UseEscape(this))
            CloseClicked();
        else
            ScreenKeys.ClickMain(this, Object);
    }

    public void CloseClicked() => Object.Active = false;

    public void ExitClicked()
    {
        Analytics.Log("exit_to_bay_clicked", new Dictionary<string, string> { ["source"] = "popup" }, true);
        PlayedMap.Exit();
    }

    /// <summary>Joins the queue for the next battle. The server removes the player from this one when the next is found.</summary>
    public void NextBattleClicked()
    {
        Analytics.Log("next_battle_clicked", new Dictionary<string, string> { ["source"] = "popup" }, true);
        Object.Active = false;
        Doors.Open("queue");
    }
}
