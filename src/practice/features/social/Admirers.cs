namespace Zorth.Practice;

/// <summary>After a good fight somebody of those who were there writes to the player. Whoever delivers letters takes them from the account.</summary>
public sealed class Admirers : Feature
{
    private const int MostWaiting = 5;

    /// <summary>One good fight in so many is worth a letter.</summary>
    private const int Seldom = 3;

    protected internal override void BattleFought(Match match, Fighter me)
    {
        var waiting = Account.Get<Letters>().Waiting;
        var others = match.Fighters.Where(fighter => fighter != me && World.Find(fighter.Id) != null).ToList();
        var isBest = others.TrueForAll(fighter => fighter.DamageDone <= me.DamageDone);
        if (waiting.Count >= MostWaiting || others.Count == 0 || !isBest && me.Kills < 2 || Session.Dice.Next(Seldom) > 0)
            return;
        var writer = others[Session.Dice.Next(others.Count)];
        var occasion = writer.Team != me.Team ? Occasion.WorthyRival : match.IsWonBy(me) ? Occasion.WellDone : Occasion.BadLuck;
        // Nobody writes the moment the guns are silent.
        var at = UtcNow.AddSeconds(Session.Dice.Next(20, 240));
        waiting.Add(new Letter { From = writer.Id, At = at, Text = Talk.Line(World.Find(writer.Id)!, occasion, at.ToUnixTimeSeconds()) });
    }
}
