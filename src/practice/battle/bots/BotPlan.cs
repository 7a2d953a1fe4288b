namespace Zorth.Practice;

/// <summary>The place where the mode wants a bot to be at the moment, and how much that weighs against the fight.</summary>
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
        // No orders: everybody to the same place, where the others will turn up too.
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
        var number = match.Fighters.Where(fighter => fighter.Team == me.Team).TakeWhile(fighter => fighter != me).Count();
        // The last two guard, the others fetch or cover who has fetched.
        if (number >= 3 || !flags.IsInBase(me.Team) && number >= 1)
            return new BotPlan(flags.FlagPosition(me.Team), flags.IsInBase(me.Team) ? 7 : 0.5f, flags.IsInBase(me.Team) ? 0.5f : 4);
        return flags.Carrier(enemy) is { } carrier
            ? new BotPlan(carrier.Ship!.State.Position.ToPlane(), 4, 1)
            : new BotPlan(flags.FlagPosition(enemy), 0.5f, number == 0 ? 6 : 2);
    }

    private static BotPlan ForRings(Match match, CapturePoints points, Fighter me)
    {
        var rings = points.Rings.ToList();
        var ring = rings[rings.Count == 1 ? 0 : (int)(me.Id % rings.Count)];
        var place = new PlaneVector(ring.Place.X, ring.Place.Y);
        if (match.Rules.retain_capture)
            return new BotPlan(place, ring.Radius * 0.7f, 1.2f);
        // A ring that the others fill calls louder and louder.
        var danger = points.Points(3 - me.Team) / 25;
        return new BotPlan(place, ring.Radius * 0.8f, 0.35f + danger);
    }
}
