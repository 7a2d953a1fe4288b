using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Sends new captains into the bay in which they learn, and carries out what the script there commands.</summary>
public sealed class BattleTutorials : Feature
{
    /// <summary>Who has gone so often without a name has other wishes.</summary>
    private const int MostVisits = 2;

    private const uint Xp = 120;
    private const int Gold = 100, Sugar = 40;

    private BattleTutorialState State => Account.Get<BattleTutorialState>();

    private FirstBattle? Bay => Session.Map as FirstBattle;

    /// <summary>The player begins at sea.</summary>
    public bool IsNewcomer => Server.Options.StartsWithTutorial && !Account.Get<ProfileState>().IsNamed && !State.IsPaid && State.Visits < MostVisits;

    protected internal override void Start()
    {
        // Whose files can't be read may have no name left, but has been here before. Who begins anew was asked.
        if (Account.LoadResult is AccountLoadResult.Salvaged or AccountLoadResult.Refused or AccountLoadResult.TooNew)
            State.Visits = MostVisits;
        On<CommandBotResume>(message => Bay?.Pause(message.user_id, false));
        On<CommandBotPause>(message => Bay?.Pause(message.user_id, true));
        On<CommandBotPosition>(message => Bay?.Send(message.user_id, message.target is { } at ? new PlaneVector(at.x, at.y) : default));
        On<CommandBotFire>(message => Bay?.Fire(message));
    }

    /// <summary>
    /// Whoever goes on to the harbour is paid as for a victory, however much of the battle was fought, and so is who has won and then
    /// closes the game: the name is asked for at home.
    /// </summary>
    internal void LeaveBay(FirstBattle bay)
    {
        State.Visits++;
        var hasWon = bay.Match.Winner == bay.Player.Team;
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
            Session.EndBattle(bay.Match, bay.Player);
        Account.Save();
    }
}
