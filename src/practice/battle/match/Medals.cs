using System.Numerics;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Gives captains medals for what they do in a battle, and sends them at once.</summary>
public sealed class Medals
{
    /// <summary>Distance beyond which a hit gets a medal.</summary>
    private const float LongShotDistance = 20;

    private readonly Match m_match;
    /// <summary>How often each medal was given, by captain and then by achievement.</summary>
    private readonly Dictionary<uint, Dictionary<uint, uint>> m_given = [];

    /// <summary>Who has hit whom with a mine.</summary>
    private readonly HashSet<(uint Fighter, uint Target)> m_mineHits = [];
    private readonly Dictionary<uint, float> m_farthestHits = [];

    /// <summary>Whom each ship that is afloat has sunk.</summary>
    private readonly List<(Fighter By, Fighter Victim)> m_sinkings = [];
    private bool m_hasShipSunk;

    public Medals(Match match)
    {
        m_match = match;
        match.ShipSunk += OnShipSunk;
        match.ShotHit += OnShotHit;
    }

    /// <summary>Returns how often a captain was given each medal, by the achievement's id.</summary>
    public IReadOnlyDictionary<uint, uint> Of(Fighter fighter) => m_given.GetValueOrDefault(fighter.Id) ?? [];

    /// <summary>Returns the distance of the farthest ship that a captain has hit; 0 if there is none.</summary>
    public float FarthestHitOf(Fighter fighter) => m_farthestHits.GetValueOrDefault(fighter.Id);

    /// <summary>Gives a captain a medal.</summary>
    /// <param name="name">The achievement's text id.</param>
    public void Give(Fighter fighter, string name)
    {
        if (StaticData.Achievements.FirstOrDefault(row => row.IDText == name) is not { } row)
            return;
        if (!m_given.TryGetValue(fighter.Id, out var medals))
            m_given[fighter.Id] = medals = [];
        medals[row.ID] = medals.GetValueOrDefault(row.ID) + 1;
        m_match.Send(new Proto.AchievementProgress { achievement_id = row.ID, user_id = fighter.Id }, only: fighter);
    }

    private void OnShipSunk(Fighter victim, Fighter? by)
    {
        var avengedMate = m_sinkings.Exists(sinking => sinking.By == victim && sinking.Victim != by && sinking.Victim.Team == by?.Team);
        // A captain who comes back has another ship, which has sunk nobody.
        m_sinkings.RemoveAll(sinking => sinking.By == victim);
        if (by is { IsAfloat: true })
            m_sinkings.Add((by, victim));
        if (by == null || by.Team == victim.Team)
            return;
        if (!m_hasShipSunk)
            Give(by, "FIRST_HIT");
        m_hasShipSunk = true;
        if (by.Kills is >= 2 and <= 5)
            Give(by, by.Kills switch { 2 => "DOUBLE", 3 => "TRIPLE", 4 => "QUADRUPLE", _ => "ALL_FIVE" });
        if (avengedMate)
            Give(by, "AVENGER");
        if (victim.LastVictim is { IsAfloat: true, HealthShare: < 0.35f } mate && mate.Team == by.Team && mate != by && m_match.Frame - victim.LastVictimAt < 90)
            Give(by, "RESCUER");
    }

    private void OnShotHit(Shot shot, Fighter target)
    {
        var path = shot.PositionAt(shot.Frame) - shot.Origin;
        var distance = new Vector2(path.X, path.Z).Length();
        m_farthestHits[shot.Owner.Id] = Math.Max(FarthestHitOf(shot.Owner), distance);
        if (distance > LongShotDistance)
            Give(shot.Owner, "LONG_SHOT");
        if (shot.Row.Type == Data.ProjectileType.Type.MINE && m_mineHits.Add((shot.Owner.Id, target.Id)) && m_mineHits.Count(hit => hit.Fighter == shot.Owner.Id) == 2)
            Give(shot.Owner, "MINEFIELD");
    }

    /// <summary>Gives the medals that are certain only when the battle is over.</summary>
    public void GiveFinalMedals()
    {
        var allCapturePoints = m_match.Fighters.Sum(fighter => fighter.CapturePoints);
        foreach (var fighter in m_match.Fighters)
        {
            if (fighter.HealingDone > fighter.MaxHealth)
                Give(fighter, "DOCTOR");
            if (allCapturePoints > 10 && fighter.CapturePoints > allCapturePoints / 2)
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
