using System.Numerics;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Gives captains medals for what they do in a battle, and sends them at once.</summary>
public sealed class Medals
{
    private const float LongShot = 20;

    private readonly Match m_match;
    private readonly Dictionary<uint, Dictionary<uint, uint>> m_given = [];
    private readonly Dictionary<(uint Fighter, uint Target), uint> m_mined = [];
    private readonly Dictionary<uint, float> m_farthest = [];
    private bool m_hasSunk;

    public Medals(Match match)
    {
        m_match = match;
        match.ShipSunk += OnShipSunk;
        match.ShotHit += OnShotHit;
    }

    /// <summary>How often a captain was given each medal, by the achievement's id.</summary>
    public IReadOnlyDictionary<uint, uint> Of(Fighter fighter) => m_given.GetValueOrDefault(fighter.Id) ?? [];

    /// <summary>The distance of the farthest ship that a captain has hit.</summary>
    public float FarthestOf(Fighter fighter) => m_farthest.GetValueOrDefault(fighter.Id);

    /// <summary>Gives a medal by its achievement's name.</summary>
    public void Give(Fighter fighter, string name)
    {
        if (StaticData.Achievements.FirstOrDefault(row => row.IDText == name) is not { } row)
            return;
        if (!m_given.TryGetValue(fighter.Id, out var own))
            m_given[fighter.Id] = own = [];
        own[row.ID] = own.GetValueOrDefault(row.ID) + 1;
        m_match.Send(new Proto.AchievementProgress { achievement_id = row.ID, user_id = fighter.Id }, only: fighter);
    }

    private void OnShipSunk(Fighter victim, Fighter? by)
    {
        if (by == null || by.Team == victim.Team)
            return;
        if (!m_hasSunk)
            Give(by, "FIRST_HIT");
        m_hasSunk = true;
        if (by.Kills is >= 2 and <= 5)
            Give(by, by.Kills switch { 2 => "DOUBLE", 3 => "TRIPLE", 4 => "QUADRUPLE", _ => "ALL_FIVE" });
        if (victim.LastVictim is { } mate && mate.Team == by.Team && mate != by && m_match.Frame - victim.LastVictimAt < 600)
        {
            if (!mate.IsAfloat)
                Give(by, "AVENGER");
            else if (mate.HealthShare < 0.35f && m_match.Frame - victim.LastVictimAt < 90)
                Give(by, "RESCUER");
        }
    }

    private void OnShotHit(Shot shot, Fighter target)
    {
        var way = shot.PositionAt(shot.Frame) - shot.Origin;
        var distance = new Vector2(way.X, way.Z).Length();
        m_farthest[shot.Owner.Id] = Math.Max(FarthestOf(shot.Owner), distance);
        if (distance > LongShot)
            Give(shot.Owner, "LONG_SHOT");
        if (shot.Row.Type == Data.ProjectileType.Type.MINE && m_mined.TryAdd((shot.Owner.Id, target.Id), 1) && m_mined.Keys.Count(key => key.Fighter == shot.Owner.Id) == 2)
            Give(shot.Owner, "MINEFIELD");
    }

    /// <summary>Gives the medals that are certain only when the battle is over.</summary>
    public void GiveFinalMedals()
    {
        var most = m_match.Fighters.Sum(fighter => fighter.CapturePoints);
        foreach (var fighter in m_match.Fighters)
        {
            if (fighter.HealingDone > fighter.MaxHealth)
                Give(fighter, "DOCTOR");
            if (most > 10 && fighter.CapturePoints > most / 2)
                Give(fighter, "RING_HOLDER");
            if (fighter.Team != m_match.Winner || !fighter.IsAfloat)
                continue;
            if (fighter.HealthShare < 0.1f)
                Give(fighter, "HAIRS_BREADTH");
            if (fighter.DamageTaken == 0 && fighter.DamageDone > 0)
                Give(fighter, "UNTOUCHED");
            if (!m_match.IsFreeForAll && !m_match.Fighters.Any(mate => mate != fighter && mate.Team == fighter.Team && mate.IsAfloat))
                Give(fighter, "LAST_AFLOAT");
        }
    }
}
