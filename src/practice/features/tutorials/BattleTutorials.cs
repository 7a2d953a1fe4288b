using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Starts new players in the first battle, passes the commands of the client's script to its bots, and pays the player.</summary>
public sealed class BattleTutorials : Feature
{
    /// <summary>Who has left the first battle so often starts in the harbour, even without a name.</summary>
    private const int MostVisits = 2;

    private const uint Xp = 120;
    private const int Gold = 100, Sugar = 40;

    private BattleTutorialState State => Account.Get<BattleTutorialState>();

    private FirstBattle? Battle => Session.Map as FirstBattle;

    /// <summary>True if the player starts in the first battle, not in the harbour.</summary>
    public bool IsNewcomer => Server.Options.StartsWithTutorial && !Account.Get<ProfileState>().IsNamed && !State.IsPaid && State.Visits < MostVisits;

    protected internal override void Start()
    {
        // Whose files can't be read may have no name left, but has been here before. Who begins anew was asked.
        if (Account.LoadResult is AccountLoadResult.Salvaged or AccountLoadResult.Inaccessible or AccountLoadResult.TooNew)
            State.Visits = MostVisits;
        On<CommandBotResume>(message => Battle?.PauseBot(message.user_id, false));
        On<CommandBotPause>(message => Battle?.PauseBot(message.user_id, true));
        On<CommandBotPosition>(message => Battle?.MoveBot(message.user_id, message.target is { } at ? new PlaneVector(at.x, at.y) : default));
        On<CommandBotFire>(message => Battle?.FireBot(message));
    }

    /// <summary>
    /// Pays as for a victory when the player goes on to the harbour, however much of the battle was fought, or closes the game after winning: the
    /// name is asked for in the harbour.
    /// </summary>
    internal void OnFirstBattleLeft(FirstBattle battle)
    {
        State.Visits++;
        var hasWon = battle.Match.Winner == battle.Player.Team;
        var comesBack = Session.HasEnded && !hasWon && IsNewcomer;
        if (State.IsPaid || comesBack)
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
