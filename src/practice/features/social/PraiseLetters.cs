namespace Zorth.Practice;

/// <summary>Lets another captain write to the player after a battle that the player fought well. <see cref="Conversations"/> delivers the letter.</summary>
[HubOrder(HubStep.PraiseLetters)]
public sealed class PraiseLetters : Feature
{
    /// <summary>No letter is written while so many lines of captains wait to be delivered.</summary>
    private const int MaxWaiting = 5;

    /// <summary>One good battle in so many brings a letter.</summary>
    private const int BattlesPerLetter = 3;

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        var waiting = Account.Get<PendingChatState>().Waiting;
        var others = match.Fighters.Where(fighter => fighter != me && World.Find(fighter.Id) != null).ToList();
        var isBest = others.TrueForAll(fighter => fighter.DamageDone <= me.DamageDone);
        if (me.HasDeserted || waiting.Count >= MaxWaiting || others.Count == 0 || !isBest && me.Kills < 2 || Session.Random.Next(BattlesPerLetter) > 0)
            return;
        var writer = others[Session.Random.Next(others.Count)];
        // The letter comes some time after the battle.
        var at = UtcNow.AddSeconds(Session.Random.Next(20, 240));
        waiting.Add(new PendingChatLine { From = writer.Id, At = at, Text = CaptainPhrases.GetLine(World.Find(writer.Id)!, ChooseOccasion(match, me, writer), at.ToUnixTimeSeconds()) });
    }

    /// <summary>Chooses what a captain writes about, so that the letter fits what both did in the battle.</summary>
    public static PhraseOccasion ChooseOccasion(Match match, Fighter me, Fighter writer)
    {
        if (writer.Team == me.Team)
            return match.OutcomeFor(me) == false ? PhraseOccasion.BadLuck : PhraseOccasion.WellDone;
        return writer.SunkBy == me ? PhraseOccasion.Sunk
            : match.IsWonBy(me) && !match.IsWonBy(writer) ? PhraseOccasion.Beaten : PhraseOccasion.WorthyRival;
    }
}
