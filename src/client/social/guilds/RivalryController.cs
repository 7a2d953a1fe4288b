using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>Keeps the standings of the guild's rivalry as the server sends them.</summary>
public sealed class RivalryController : SingletonBehaviour<RivalryController>
{
    /// <summary>Raised after new standings, and when the prize was claimed.</summary>
    public static readonly ZorthEvent OnRivalryLeaderboard = new();

    /// <summary>The last standings that the server has sent.</summary>
    public GuildRivalryLeaderboard? RivalryLeaderboard { get; private set; }

    /// <summary>The standings before the last ones: after the end of a rivalry they have its result.</summary>
    public GuildRivalryLeaderboard? OldGuildRivalryLeaderboard { get; private set; }

    /// <summary>The id of the last rivalry whose end was shown to the player.</summary>
    public static int ShownRivalryPopup
    {
        get => ZorthPrefs.GetInt("rivalries.popup_shown_id");
        set => ZorthPrefs.SetInt("rivalries.popup_shown_id", value);
    }

    /// <summary>Whether a dialog may open now.</summary>
    private static bool CanShowDialog => Account.Current is { IsMapShown: true, IsInTutorial: false };

    protected override void OnCreate()
    {
        base.OnCreate();
        this.Listen<GuildRivalryLeaderboard>(Receive);
        this.Listen(GroupController.OnGroupLeft, _ =>
        {
            (RivalryLeaderboard, OldGuildRivalryLeaderboard) = (null, null);
            OnRivalryLeaderboard.Invoke();
        });
    }

    protected override void OnStart() => StartRoutine(ShowEndOnArrival());

    private IEnumerator ShowEndOnArrival()
    {
        yield return Wait.Until(() => CanShowDialog);
        ShowEnd();
    }

    private void Receive(GuildRivalryLeaderboard message)
    {
        (OldGuildRivalryLeaderboard, RivalryLeaderboard) = (RivalryLeaderboard, message);
        if (CanShowDialog)
            ShowEnd();
        OnRivalryLeaderboard.Invoke();
    }

    private void ShowEnd()
    {
        if (OldGuildRivalryLeaderboard is { unclaimed_reward: not null } over)
            ShowRivalryEndedDialog(over);
    }

    public static void ShowRivalryEndedDialog(GuildRivalryLeaderboard leaderboard)
    {
        if (ShownRivalryPopup < leaderboard.rivalry_id)
            RivalryEndedDialog.Create(leaderboard).ShowInTurn();
    }

    public static void RequestRivalryLeaderboard() => RealtimeConnection.Send(new GetGuildRivalryLeaderboard());

    /// <summary>Asks the server for the prize of a rivalry.</summary>
    public void ClaimRivalryLeaderboard(uint rivalry)
    {
        RealtimeConnection.Send(new ClaimGuildRivalryReward { rivalry_id = rivalry });
        if (OldGuildRivalryLeaderboard?.rivalry_id == rivalry)
            OldGuildRivalryLeaderboard = null;
        if (RivalryLeaderboard?.rivalry_id == rivalry)
            RivalryLeaderboard = null;
        OnRivalryLeaderboard.Invoke();
    }
}
