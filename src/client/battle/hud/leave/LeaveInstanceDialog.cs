using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Match;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Battle.Hud;

/// <summary>Back to the harbour, or on to the next battle.</summary>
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

    /// <summary>Queues from here: the server takes the player out of this battle when the next one is found.</summary>
    public void NextBattleClicked()
    {
        Analytics.Log("next_battle_clicked", new Dictionary<string, string> { ["source"] = "popup" }, true);
        Object.Active = false;
        Doors.Open("queue");
    }
}
