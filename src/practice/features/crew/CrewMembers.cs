using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Trains crew members: one at a time for a price and some time, or several levels at once for hard currency.</summary>
[HubOrder(HubStep.CrewMembers)]
public sealed class CrewMembers : Feature
{
    private CrewState State => Account.Get<CrewState>();

    private bool IsPremium => Account.Get<ProfileState>().PremiumUntil > UtcNow;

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

    /// <summary>Sends the crew to the battle's client too, since training goes on during a battle.</summary>
    protected internal override void EnterBattle() => EnterHub();

    protected internal override void Step() => FinishIfDue();

    private void SendCrew()
    {
        var message = new Proto.Crew();
        foreach (var row in StaticData.Crew)
        {
            if (row.Obsolete)
                continue;
            var member = new CrewMember { id = row.ID, level = (uint)State.Levels.GetValueOrDefault(row.ID) };
            if (State.Training == row.ID)
                member.training_finishes_at = Session.FrameAt(State.TrainingEnds);
            message.members.Add(member);
        }
        Send(message);
    }

    /// <summary>Returns the row with the costs of a crew member's next level, or of the one after so many steps; null if there is none.</summary>
    private CrewLevelRow? LevelRowOf(uint id, int steps = 1) =>
        StaticData.Crew.Any(row => row.ID == id && !row.Obsolete) ? CrewTrainingCosts.LevelRow(id, State.Levels.GetValueOrDefault(id) + steps) : null;

    private void Train(uint id)
    {
        if (State.Training == null && LevelRowOf(id) is { } row && CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp) >= row.CaptainRequirement
            && Get<Wallet>().Pay(row.Currency, row.Price))
        {
            (State.Training, State.TrainingEnds) = (id, UtcNow.AddSeconds(CrewTrainingCosts.TrainingSeconds(row, IsPremium)));
            Report(QuestTrigger.Trigger.START_TRAINING_CREW_LEVEL, 1);
            Send(new CrewTraining { crew_member_id = id, finishes_at = Session.FrameAt(State.TrainingEnds) });
        }
        else
        {
            Get<Wallet>().SendBalances();
            SendCrew();
        }
    }

    private void Hurry(HurryCrewTraining message)
    {
        if (State.Training != message.crew_member_id)
        {
            // The training has ended by itself. The client has already subtracted the price, so it needs the real balances.
            Get<Wallet>().SendBalances();
            return;
        }
        // Training can also be finished by watching an advert, but this server has none.
        var secondsLeft = (int)Math.Max(0, Math.Ceiling((State.TrainingEnds - UtcNow).TotalSeconds));
        var price = CrewTrainingCosts.FinishPrice(message.crew_member_id, State.Levels.GetValueOrDefault(message.crew_member_id), secondsLeft, IsPremium);
        if (!message.is_ad_watch && Get<Wallet>().Pay(ResourceType.Type.HC, price))
            Finish();
        else
            SendCrew();
    }

    private void FinishIfDue()
    {
        if (State.Training != null && UtcNow >= State.TrainingEnds)
            Finish();
    }

    private void Finish()
    {
        var id = State.Training!.Value;
        var xp = LevelRowOf(id)?.XP ?? 0;
        State.Training = null;
        State.Levels[id] = State.Levels.GetValueOrDefault(id) + 1;
        Report(QuestTrigger.Trigger.LEVEL_CREW, 1);
        Get<CaptainLevels>().AddXp((uint)xp);
    }

    /// <summary>Raises a crew member by several levels at once, for pearls.</summary>
    private void TrainQuickly(uint id, int steps)
    {
        if (State.Training == null && CrewTrainingCosts.IsQuickOffered(CaptainCurve.CaptainLevel(Account.Get<ProfileState>().Xp))
            && steps is >= CrewTrainingCosts.MinQuickSteps and <= CrewTrainingCosts.MaxQuickSteps && LevelRowOf(id, steps) != null)
        {
            var rows = Enumerable.Range(1, steps).Select(step => LevelRowOf(id, step)!).ToList();
            if (Get<Wallet>().Pay(ResourceType.Type.HC, CrewTrainingCosts.QuickPrice(rows, IsPremium)))
            {
                State.Levels[id] = State.Levels.GetValueOrDefault(id) + steps;
                Report(QuestTrigger.Trigger.START_TRAINING_CREW_LEVEL, steps);
                Report(QuestTrigger.Trigger.LEVEL_CREW, steps);
                Get<CaptainLevels>().AddXp((uint)rows.Sum(row => row.XP));
                return;
            }
        }
        Get<Wallet>().SendBalances();
        SendCrew();
    }
}
