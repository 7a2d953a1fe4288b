using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Trains the officers: one at a time, for its price and time, or at once for hard currency.</summary>
[HubOrder(HubStep.Crew)]
public sealed class CrewMembers : Feature
{
    private Roster Roster => Account.Get<Roster>();

    private bool IsPremium => Account.Get<Profile>().PremiumUntil > UtcNow;

    protected internal override void Start()
    {
        On<TrainCrew>(message => Train(message.crew_member_id));
        On<HurryCrewTraining>(Hurry);
        On<QuickTrainCrew>(message => TrainQuickly(message.crew_member_id, (int)Math.Min(message.levels, int.MaxValue)));
    }

    protected internal override void EnterHub()
    {
        FinishIfDue();
        SendCrew();
    }

    /// <summary>Officers learn on while the player fights.</summary>
    protected internal override void EnterBattle() => EnterHub();

    protected internal override void Step() => FinishIfDue();

    private void SendCrew()
    {
        var message = new Proto.Crew();
        foreach (var row in StaticData.Crew)
        {
            if (row.Obsolete)
                continue;
            var member = new CrewMember { id = row.ID, level = (uint)Roster.Levels.GetValueOrDefault(row.ID) };
            if (Roster.Training == row.ID)
                member.training_finishes_at = Session.FrameAt(Roster.TrainingEnds);
            message.members.Add(member);
        }
        Send(message);
    }

    private CrewLevelRow? Next(uint id, int steps = 1) =>
        StaticData.Crew.Any(row => row.ID == id && !row.Obsolete) ? OfficerTraining.LevelRow(id, Roster.Levels.GetValueOrDefault(id) + steps) : null;

    private void Train(uint id)
    {
        if (Roster.Training == null && Next(id) is { } row && CaptainCurve.CaptainLevel(Account.Get<Profile>().Xp) >= row.CaptainRequirement
            && Get<Wallet>().Pay(row.Currency, row.Price))
        {
            (Roster.Training, Roster.TrainingEnds) = (id, UtcNow.AddSeconds(OfficerTraining.Time(row, IsPremium)));
            Tell(QuestTrigger.Trigger.START_TRAINING_CREW_LEVEL, 1);
            Send(new CrewTraining { crew_member_id = id, finishes_at = Session.FrameAt(Roster.TrainingEnds) });
        }
        else
        {
            Get<Wallet>().SendBalances();
            SendCrew();
        }
    }

    private void Hurry(HurryCrewTraining message)
    {
        if (Roster.Training != message.crew_member_id)
        {
            // It has ended by itself meanwhile; the client gets back what it counted off.
            Get<Wallet>().SendBalances();
            return;
        }
        // There are no videos to watch here, so that only the price counts.
        var left = (int)Math.Max(0, Math.Ceiling((Roster.TrainingEnds - UtcNow).TotalSeconds));
        var price = OfficerTraining.HurryPrice(message.crew_member_id, Roster.Levels.GetValueOrDefault(message.crew_member_id), left, IsPremium);
        if (!message.is_ad_watch && Get<Wallet>().Pay(ResourceType.Type.HC, price))
            Finish();
        else
            SendCrew();
    }

    private void FinishIfDue()
    {
        if (Roster.Training != null && UtcNow >= Roster.TrainingEnds)
            Finish();
    }

    private void Finish()
    {
        var id = Roster.Training!.Value;
        var xp = Next(id)?.XP ?? 0;
        Roster.Training = null;
        Roster.Levels[id] = Roster.Levels.GetValueOrDefault(id) + 1;
        Tell(QuestTrigger.Trigger.LEVEL_CREW, 1);
        Get<CaptainLevels>().Gain((uint)xp);
    }

    private void TrainQuickly(uint id, int steps)
    {
        if (Roster.Training == null && OfficerTraining.IsQuickOffered(CaptainCurve.CaptainLevel(Account.Get<Profile>().Xp))
            && steps is >= OfficerTraining.FewestQuickSteps and <= OfficerTraining.MostQuickSteps && Next(id, steps) != null)
        {
            var rows = Enumerable.Range(1, steps).Select(step => Next(id, step)!).ToList();
            if (Get<Wallet>().Pay(ResourceType.Type.HC, OfficerTraining.QuickPrice(rows, IsPremium)))
            {
                Roster.Levels[id] = Roster.Levels.GetValueOrDefault(id) + steps;
                Tell(QuestTrigger.Trigger.START_TRAINING_CREW_LEVEL, steps);
                Tell(QuestTrigger.Trigger.LEVEL_CREW, steps);
                Get<CaptainLevels>().Gain((uint)rows.Sum(row => row.XP));
                return;
            }
        }
        Get<Wallet>().SendBalances();
        SendCrew();
    }
}
