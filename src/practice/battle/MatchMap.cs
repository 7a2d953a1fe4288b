using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A map on which a player fights a match: steps the match, and sends the client what happens there.</summary>
public abstract class MatchMap(Session session, MapRow row) : SeaMap(session.Server, row), IMatchListener
{
    /// <summary>The player's session. It changes if the player comes back while the battle goes on.</summary>
    protected Session Session { get; set; } = session;

    public Match Match { get; protected init; } = null!;

    public Fighter Player { get; protected set; } = null!;

    /// <summary>Only arenas have a countdown for the client.</summary>
    private readonly bool m_hasCountdown = row.Type == Data.MapType.Type.ARENA;

    public override bool AreShipsHeld => m_hasCountdown && Match.Phase is (0 or Proto.ArenaState.State.PRE_BATTLE);

    /// <summary>True while the client has the map loaded; before and after that it is sent nothing.</summary>
    protected bool IsClientReady { get; set; }

    /// <summary>Sends the client the ships, skills and selected weapons of these captains.</summary>
    protected void SendShips(IReadOnlyList<Fighter> fighters)
    {
        foreach (var fighter in fighters)
            Session.Send(fighter.MakeStats());
        foreach (var fighter in fighters)
            Session.Send(fighter.MakeBoat());
        foreach (var fighter in fighters)
        {
            foreach (var skill in fighter.Skills)
                Session.Send(skill.MakeData(fighter.Id));
            Session.Send(new SelectedWeapon { player_id = fighter.Id, index = fighter.SelectedIndex });
        }
    }

    protected void SendVisibleEnemies()
    {
        foreach (var fighter in Match.Enemies(Player).Where(fighter => Match.Sees(Player.Team, fighter)))
            Session.Send(Match.MakeVisibilityGained(fighter));
    }

    public virtual void OnMessage(object message, Fighter? only, Fighter? except)
    {
        if (!IsClientReady || only != null && only != Player || except == Player)
            return;
        if (message is MessageBatch batch)
            Session.SendTogether(batch.Messages);
        else
            Session.Send(message);
    }

    protected override void StepFrame(uint frame) => Match.Step();

    protected override bool Sees(Session session, ServerShip ship) =>
        Match.Fighters.FirstOrDefault(fighter => fighter.Ship == ship) is { IsAfloat: true } fighter && Match.Sees(Player.Team, fighter);

    public override void Leave(Session session)
    {
        base.Leave(session);
        IsClientReady = false;
        Server.Remove(this);
    }
}
