namespace Zorth.Practice;

/// <summary>After a good fight somebody of those who were there writes to the player. Whoever delivers letters takes them from the account.</summary>
public sealed class PraiseLetters : Feature
{
    private const int MostWaiting = 5;

    /// <summary>One good fight in so many is worth a letter.</summary>
    private const int Seldom = 3;

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        var waiting = Account.Get<PraiseLetterState>().Waiting;
        var others = match.Fighters.Where(fighter => fighter != me && World.Find(fighter.Id) != null).ToList();
        var isBest = others.TrueForAll(fighter => fighter.DamageDone <= me.DamageDone);
        if (waiting.Count >= MostWaiting || others.Count == 0 || !isBest && me.Kills < 2 || Session.Random.Next(Seldom) > 0)
            return;
        var writer = others[Session.Random.Next(others.Count)];
        var occasion = writer.Team != me.Team ? PhraseOccasion.WorthyRival : match.IsWonBy(me) ? PhraseOccasion.WellDone : PhraseOccasion.BadLuck;
        // Nobody writes the moment the guns are silent.
        var at = UtcNow.AddSeconds(Session.Random.Next(20, 240));
        waiting.Add(new PraiseLetter { From = writer.Id, At = at, Text = CaptainPhrases.GetLine(World.Find(writer.Id)!, occasion, at.ToUnixTimeSeconds()) });
    }
}
