using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>The guild's rivalry: the last standings that the server sent, and those before, which hold the results of one that is over.</summary>
public sealed class RivalryController : SingletonBehaviour<RivalryController>
{
    /// <summary>After new standings, and after the prize was fetched.</summary>
    public static readonly ZorthEvent OnRivalryLeaderboard = new();

    public GuildRivalryLeaderboard? RivalryLeaderboard { get; private set; }

    public GuildRivalryLeaderboard? OldGuildRivalryLeaderboard { get; private set; }

    /// <summary>The last rivalry whose end was told.</summary>
    public static int ShownRivalryPopup
    {
        get => ZorthPrefs.GetInt("rivalries.popup_shown_id");
        set => ZorthPrefs.SetInt("rivalries.popup_shown_id", value);
    }

    private static bool IsQuiet => Account.Current is { IsMapShown: true, IsInTutorial: false };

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

    protected override void OnStart() => StartRoutine(TellAtArrival());

    private IEnumerator TellAtArrival()
    {
        yield return Wait.Until(() => IsQuiet);
        TellEnd();
    }

    private void Receive(GuildRivalryLeaderboard message)
    {
        (OldGuildRivalryLeaderboard, RivalryLeaderboard) = (RivalryLeaderboard, message);
        if (IsQuiet)
            TellEnd();
        OnRivalryLeaderboard.Invoke();
    }

    private void TellEnd()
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

    /// <summary>Fetches the prize; the server pays.</summary>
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
