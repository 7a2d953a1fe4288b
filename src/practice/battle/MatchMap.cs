using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A sea on which a match is fought, with a player in it: what the match tells reaches the client, and the client's orders the match.</summary>
public abstract class MatchMap(Session session, MapRow row) : SeaMap(session.Server, row), IMatchListener
{
    /// <summary>The player's; a battle may outlive the one in which it began.</summary>
    protected Session Session { get; set; } = session;

    public Match Match { get; protected init; } = null!;

    public Fighter Player { get; protected set; } = null!;

    /// <summary>Only arenas have a countdown for the client.</summary>
    private readonly bool m_hasCountdown = row.Type == Data.MapType.Type.ARENA;

    public override bool HoldsShips => m_hasCountdown && Match.Phase is (0 or Proto.ArenaState.State.PRE_BATTLE);

    /// <summary>The client has the map and hears what happens on it.</summary>
    protected bool IsThere { get; set; }

    /// <summary>Shows captains, their ships and what these carry.</summary>
    protected void Introduce(IReadOnlyList<Fighter> fighters)
    {
        foreach (var fighter in fighters)
            Session.Send(fighter.MakeStats());
        foreach (var fighter in fighters)
            Session.Send(fighter.MakeBoat());
        foreach (var fighter in fighters)
        {
            foreach (var skill in fighter.Skills)
                Session.Send(skill.MakeData(fighter.Id));
            Session.Send(new SelectedWeapon { player_id = fighter.Id, index = fighter.Selected });
        }
    }

    protected void ShowEnemiesInSight()
    {
        foreach (var fighter in Match.Enemies(Player).Where(fighter => Match.Sees(Player.Team, fighter)))
            Session.Send(Match.MakeGained(fighter));
    }

    public virtual void Tell(object message, Fighter? only, Fighter? except)
    {
        if (!IsThere || only != null && only != Player || except == Player)
            return;
        if (message is MessageBatch together)
            Session.SendTogether(together.Messages);
        else
            Session.Send(message);
    }

    protected override void StepFrame(uint frame) => Match.Step();

    protected override bool Sees(Session session, ServerShip ship) =>
        Match.Fighters.FirstOrDefault(fighter => fighter.Ship == ship) is { IsAfloat: true } fighter && Match.Sees(Player.Team, fighter);

    public override void Leave(Session session)
    {
        base.Leave(session);
        IsThere = false;
        Server.Remove(this);
    }
}
