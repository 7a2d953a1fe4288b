/*
 * Tracks the flags of sides 1 and 2, which are at base, carried, or lying where a ship sank. Step
 * moves them between these states frame by frame, while OnSinking drops the flag of a ship that
 * goes down. Who carries a flag is stored twice, in the flag's Carrier and in the fighter's
 * CarriedFlag, so PickUp and Release change both together. The constructor sets the places, but
 * clients hear of the flags only from Start.
 */
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Runs capture the flag: captains take the enemy's flag and bring it to their own base, which scores if their own flag is there.</summary>
public sealed class FlagGame : Objective
{
    private const float PickUpDistance = 1.5f;

    /// <summary>Frames after which a dropped flag goes back to its base by itself.</summary>
    private const uint ReturnAfter = 30 * Frames.PerSecond;

    /// <summary>
    /// A dropped flag has InBase false and no Carrier. Only then does DroppedAt count. While a ship
    /// carries the flag, Place keeps its old value, so FlagPosition reads the ship's position
    /// instead.
    /// </summary>
    private sealed class FlagState
    {
        public uint ObjectId;
        public PlaneVector Place;
        public bool InBase = true;
        public Fighter? Carrier;
        public uint DroppedAt;
    }

    // By side; these are numbered from 1.
    private readonly FlagState[] m_flags = [new(), new(), new()];
    private readonly int[] m_captures = new int[3];
    /// <summary>
    /// Raised before use, so the first flag gets 0x7001. A flag put down anew gets a new id.
    /// </summary>
    private uint m_lastObjectId = 0x7000;

    public FlagGame(Match match) : base(match)
    {
        for (var team = 1u; team < 3; team++)
            m_flags[team].Place = BasePosition(team);
    }

    public override bool DecidesWinner => true;

    /// <summary>
    /// FindIndex gives -1 if no side has reached the limit, and entry 0 belongs to no side; both
    /// become 0. Captures of 0, 1, 3 with a limit of 3 give side 2.
    /// </summary>
    public override uint Winner => Match.Rules.kill_limitSpecified && Array.FindIndex(m_captures, count => count >= Match.Rules.kill_limit) is var team and > 0 ? (uint)team : 0;

    public override bool IsContested => m_flags.Any(flag => flag.Carrier != null);

    public override float Points(uint team) => m_captures[team];

    /// <summary>
    /// Sides count from 1 but the map's list from 0. The constructor asks for both bases, so a map
    /// that lacks one fails there and not during play.
    /// </summary>
    public MapArea BaseArea(uint team) => Match.Map.Flags[(int)team - 1] ?? throw new InvalidDataException($"Map {Match.Map.Name} has no base for team {team}");

    public PlaneVector BasePosition(uint team) => new(BaseArea(team).Place.X, BaseArea(team).Place.Y);

    /// <summary>Where a side's flag is now.</summary>
    public PlaneVector FlagPosition(uint team) => m_flags[team].Carrier?.Ship?.State.Position.ToPlane() ?? m_flags[team].Place;

    /// <summary>The enemy who carries a side's flag, if one does.</summary>
    public Fighter? Carrier(uint team) => m_flags[team].Carrier;

    public bool IsInBase(uint team) => m_flags[team].InBase;

    public override void Start()
    {
        for (var team = 1u; team < 3; team++)
            CreateFlagObject(team);
    }

    /// <summary>Puts a new flag on the map, as an object of its own.</summary>
    private void CreateFlagObject(uint team)
    {
        var flag = m_flags[team];
        flag.ObjectId = ++m_lastObjectId;
        Match.Send(MakeFlag(team));
    }

    public override IEnumerable<object> MakeStateMessages()
    {
        // Describes the present state under the present object ids, and changes nothing. A carried
        // flag is told by its carrier alone.
        for (var team = 1u; team < 3; team++)
            yield return m_flags[team].Carrier is { } carrier ? new PlayerHasFlag { player_id = carrier.Id, team = team } : MakeFlag(team);
    }

    private CreateFlag MakeFlag(uint team)
    {
        var flag = m_flags[team];
        return new CreateFlag { object_id = flag.ObjectId, team = team, position = new Vector2 { x = flag.Place.x, y = flag.Place.y }, in_base = flag.InBase };
    }

    public override void Step()
    {
        for (var team = 1u; team < 3; team++)
        {
            var flag = m_flags[team];
            if (flag.Carrier is { } carrier)
            {
                // A side needs its own flag at home to score.
                if ((carrier.Ship!.State.Position.ToPlane() - BasePosition(carrier.Team)).magnitude <= BaseArea(carrier.Team).Radius && m_flags[carrier.Team].InBase)
                    Capture(team, carrier);
                // A carried flag can neither time out nor be picked up by another ship.
                continue;
            }
            if (!flag.InBase && Match.Frame - flag.DroppedAt > ReturnAfter)
            {
                ReturnToBase(team);
                continue;
            }
            foreach (var fighter in Match.Fighters)
            {
                // IsAfloat comes first because it also rules out a captain who has no ship yet.
                if (!fighter.IsAfloat || (fighter.Ship!.State.Position.ToPlane() - flag.Place).magnitude > PickUpDistance)
                    continue;
                if (fighter.Team != team && fighter.CarriedFlag == 0)
                    PickUp(team, fighter);
                else if (fighter.Team == team && !flag.InBase && Match.Rules.returnable_flag)
                    Return(team, fighter);
                else
                    continue;
                // One ship per flag and frame: a second PickUp would replace the Carrier and leave
                // the first captain's CarriedFlag set.
                break;
            }
        }
    }

    private void PickUp(uint team, Fighter fighter)
    {
        var flag = m_flags[team];
        (flag.Carrier, flag.InBase, fighter.CarriedFlag) = (fighter, false, team);
        Match.Reveal(fighter);
        Match.Send(new PlayerHasFlag { player_id = fighter.Id, team = team });
        // These buffs have no source or skill, so Release finds them again by their perk.
        foreach (var (row, detail) in Match.Tables.MatchEffects.Where(effect => effect.Row.Reason == EffectsReason.Reason.PICKUP_FLAG))
            Match.AddBuff(fighter, null, null, new ServerEffect(row, detail.Value ?? 0, row.Duration, 0));
    }

    /// <summary>Takes the flag from its carrier, and leaves it where the ship is.</summary>
    private void Release(uint team, bool isCaptured)
    {
        // The flag must have a carrier. InBase stays false and no new flag object is made here:
        // the callers decide whether it goes home or stays in the water.
        var flag = m_flags[team];
        var carrier = flag.Carrier!;
        (flag.Carrier, carrier.CarriedFlag) = (null, 0);
        flag.Place = carrier.Ship!.State.Position.ToPlane();
        Match.Send(new PlayerLostFlag { player_id = carrier.Id, team = team, capture = isCaptured });
        foreach (var (row, _) in Match.Tables.MatchEffects.Where(effect => effect.Row.Reason == EffectsReason.Reason.DROP_FLAG))
            Match.RemoveBuff(carrier, row.BuffPerk!);
    }

    private void Capture(uint team, Fighter carrier)
    {
        // Release sets Place to the ship's position, so the base position must be written after
        // it. The team is the side that owns the flag; the point goes to the carrier's side.
        Release(team, isCaptured: true);
        (m_flags[team].Place, m_flags[team].InBase) = (BasePosition(team), true);
        CreateFlagObject(team);
        carrier.FlagsCaptured++;
        Match.Medals.Give(carrier, "FLAG_RUNNER");
        // Raised before it is sent, so a third capture sends 3.
        Match.Send(new ScoreChange { team = carrier.Team, score = (uint)++m_captures[carrier.Team] });
    }

    private void Return(uint team, Fighter by)
    {
        Match.Send(new FlagReturned { player_id = by.Id, team = team });
        ReturnToBase(team);
    }

    private void ReturnToBase(uint team)
    {
        // The removal must be sent before CreateFlagObject, which overwrites the old object id.
        var flag = m_flags[team];
        // Clients would keep showing the old flag where it lies.
        Match.Send(new RemoveFlag { object_id = flag.ObjectId });
        (flag.Place, flag.InBase) = (BasePosition(team), true);
        CreateFlagObject(team);
    }

    public override void OnSinking(Fighter fighter)
    {
        // CarriedFlag is both the test and the side of the flag; 0 means that there is nothing to
        // drop.
        if (fighter.CarriedFlag is not (> 0 and var team))
            return;
        Release(team, isCaptured: false);
        // Starts the wait for the return by itself. Step would otherwise measure from an earlier
        // drop, or from frame 0, and could send the flag home at once.
        m_flags[team].DroppedAt = Match.Frame;
        CreateFlagObject(team);
    }
}
