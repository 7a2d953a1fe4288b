namespace Zorth.Practice;

/// <summary>A place that a bot should be near at the moment, for the objectives of the mode.</summary>
/// <param name="Radius">Distance from the place within which the bot does its part.</param>
/// <param name="Weight">How much it matters against a good position in the fight: above 1.5 the bot goes there first.</param>
public readonly record struct BotPlan(PlaneVector Place, float Radius, float Weight)
{
    /// <summary>Works out the plan for a bot from the match's objectives.</summary>
    public static BotPlan FromObjectives(Match match, Fighter me)
    {
        foreach (var objective in match.Objectives)
        {
            switch (objective)
            {
                case FlagGame flags:
                    return ForFlags(match, flags, me);
                case CapturePoints points:
                    return ForRings(match, points, me);
                case SafeCircle circle:
                    var (centre, radius) = circle.Next;
                    return new BotPlan(new PlaneVector(centre.X, centre.Y), radius * 0.8f, 3);
            }
        }
        // Without an objective all ships go to the same place, which changes every 30 seconds, so that the sides meet.
        var safe = match.Map.Safe;
        if (safe.Length == 0)
            return new BotPlan(default, 10, 0.1f);
        var place = safe[(int)(match.Frame / (30 * Frames.PerSecond) % (uint)safe.Length)];
        return new BotPlan(new PlaneVector(place.X, place.Y), 6, 0.1f);
    }

    private static BotPlan ForFlags(Match match, FlagGame flags, Fighter me)
    {
        var enemy = 3 - me.Team;
        if (me.CarriedFlag != 0)
            return new BotPlan(flags.BasePosition(me.Team), 1, 10);
        var index = match.Fighters.Where(fighter => fighter.Team == me.Team).TakeWhile(fighter => fighter != me).Count();
        // The side's last two captains guard its flag, and all but the first get it back when it is gone; the others fetch the enemy's, or protect the one who has it.
        if (index >= 3 || !flags.IsInBase(me.Team) && index >= 1)
            return new BotPlan(flags.FlagPosition(me.Team), flags.IsInBase(me.Team) ? 7 : 0.5f, flags.IsInBase(me.Team) ? 0.5f : 4);
        return flags.Carrier(enemy) is { } carrier
            ? new BotPlan(carrier.Ship!.State.Position.ToPlane(), 4, 1)
            : new BotPlan(flags.FlagPosition(enemy), 0.5f, index == 0 ? 6 : 2);
    }

    private static BotPlan ForRings(Match match, CapturePoints points, Fighter me)
    {
        var rings = points.Rings.ToList();
        var ring = rings[rings.Count == 1 ? 0 : (int)(me.Id % rings.Count)];
        var place = new PlaneVector(ring.Place.X, ring.Place.Y);
        if (match.Rules.retain_capture)
            return new BotPlan(place, ring.Radius * 0.7f, 1.2f);
        // The more points the enemy has in the ring, the more urgent it is.
        var danger = points.Points(3 - me.Team) / 25;
        return new BotPlan(place, ring.Radius * 0.8f, 0.35f + danger);
    }
}
