using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Decides who starts in the first battle, passes the commands of the client's script to its bots, and gives the reward.</summary>
public sealed class BattleTutorials : Feature
{
    /// <summary>Number of times that a player can leave the first battle and start in it again. After that the player starts in the harbour.</summary>
    private const int MaxVisits = 2;

    private const uint Xp = 120;
    private const int Gold = 100, Sugar = 40;

    private BattleTutorialState State => Account.Get<BattleTutorialState>();

    private FirstBattle? Battle => Session.Map as FirstBattle;

    /// <summary>True if the player starts in the first battle, not in the harbour.</summary>
    public bool IsNewcomer => Server.Options.StartsWithTutorial && !Account.Get<ProfileState>().IsNamed && !State.IsPaid && State.Visits < MaxVisits;

    protected internal override void Start()
    {
        // A player whose account can't be read in full isn't new, even if the name is lost.
        if (Account.LoadResult is AccountLoadResult.Salvaged or AccountLoadResult.Inaccessible or AccountLoadResult.TooNew)
            State.Visits = MaxVisits;
        On<CommandBotResume>(message => Battle?.PauseBot(message.user_id, false));
        On<CommandBotPause>(message => Battle?.PauseBot(message.user_id, true));
        On<CommandBotPosition>(message => Battle?.MoveBot(message.user_id, message.target is { } at ? new PlaneVector(at.x, at.y) : default));
        On<CommandBotFire>(message => Battle?.FireBot(message));
    }

    /// <summary>
    /// Gives the reward of a victory once, however much of the battle the player has fought. A player who closes the game before winning, and will
    /// start in the battle again, doesn't get it yet.
    /// </summary>
    internal void OnFirstBattleLeft(FirstBattle battle)
    {
        State.Visits++;
        var hasWon = battle.Match.Winner == battle.Player.Team;
        var startsAgain = Session.HasEnded && !hasWon && IsNewcomer;
        if (State.IsPaid || startsAgain)
            return;
        State.IsPaid = true;
        var profile = Account.Get<ProfileState>();
        profile.Xp += Xp;
        profile.CasualMatches++;
        Get<Wallet>().Add(ResourceType.Type.SC_ITEM, Gold);
        Get<Wallet>().Add(ResourceType.Type.SC_CREW, Sugar);
        if (hasWon)
            Session.EndBattle(battle.Match, battle.Player);
        Account.Save();
    }
}
