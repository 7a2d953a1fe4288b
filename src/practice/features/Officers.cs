/*
 * Raises the officers' levels, either by a timed training that Step ends when it is due, or by
 * several levels at once for hard currency. The Roster in the account holds the levels and the one
 * training that runs. A timed training goes from Train to Finish, directly through Hurry or
 * through FinishIfDue, while TrainQuickly sets the levels itself. Most refusals send the true
 * state again, so that the client can correct what it shows.
 */
using Zorth.Data;
using Zorth.Prices;
using Zorth.Proto;
using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>The captain's officers and the one who is at school; part of the account.</summary>
public sealed class Roster
{
    /// <summary>Levels by the officers' numbers.</summary>
    public Dictionary<uint, int> Levels = [];
    /// <summary>
    /// Null while nobody trains; TrainingEnds counts only when this is set.
    /// </summary>
    public uint? Training;
    public DateTimeOffset TrainingEnds;
}

/// <summary>Trains the officers: one at a time, for its price and time, or at once for hard currency.</summary>
[HubOrder(HubStep.Crew)]
public sealed class Officers : Feature
{
    private const int FewestQuickSteps = 3;
    private const int MostQuickSteps = 5;
    private const uint FirstOfficer = 20;

    private Roster Roster => Account.Get<Roster>();

    private bool IsPremium => Account.Get<Profile>().PremiumUntil > UtcNow;

    protected internal override void Start()
    {
        On<TrainCrew>(message => Train(message.crew_member_id));
        On<HurryCrewTraining>(Hurry);
        // The cap keeps a huge number from turning negative in the cast; it then fails the range
        // check like any other wrong count.
        On<QuickTrainCrew>(message => TrainQuickly(message.crew_member_id, (int)Math.Min(message.levels, int.MaxValue)));
    }

    protected internal override void EnterHub()
    {
        FinishIfDue();
        SendCrew();
    }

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

    /// <summary>
    /// The table row for the level that lies the given steps above the present one. It is null for
    /// an unknown or obsolete officer and past the last level in the table.
    /// </summary>
    private CrewLevelRow? Next(uint id, int steps = 1)
    {
        var officer = StaticData.Crew.FirstOrDefault(row => row.ID == id && !row.Obsolete);
        var level = Roster.Levels.GetValueOrDefault(id) + steps;
        return officer == null ? null : StaticData.CrewLevels.FirstOrDefault(row => row.IDText == officer.IDText && row.Level == level);
    }

    /// <summary>
    /// The shortened premium time is cut to whole seconds.
    /// </summary>
    private double Seconds(CrewLevelRow row) => IsPremium ? (int)(StaticData.GetConfigFloat("PREMIUM_TRAINING_SPEED_FACTOR") * row.TrainingTime) : row.TrainingTime;

    private void Train(uint id)
    {
        // Pay stands last because it takes the money: a busy school, a missing level or too low a
        // captain must stop the training before that.
        if (Roster.Training == null && Next(id) is { } row && CaptainCurve.CaptainLevel(Account.Get<Profile>().Xp) >= row.CaptainRequirement
            && Get<Wallet>().Pay(row.Currency, row.Price))
        {
            (Roster.Training, Roster.TrainingEnds) = (id, UtcNow.AddSeconds(Seconds(row)));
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
        // Turns the shortened time back into the full one before it is priced. With a factor of
        // 0.5, 300 seconds left would be priced as 600.
        if (IsPremium)
            left = (int)(left / StaticData.GetConfigFloat("PREMIUM_TRAINING_SPEED_FACTOR"));
        var isFree = message.crew_member_id == FirstOfficer && Roster.Levels.GetValueOrDefault(FirstOfficer) == 0;
        if (!message.is_ad_watch && Get<Wallet>().Pay(ResourceType.Type.HC, isFree ? 0 : HardCurrency.TimeToHC(left, 1)))
            Finish();
        else
            SendCrew();
    }

    private void FinishIfDue()
    {
        if (Roster.Training != null && UtcNow >= Roster.TrainingEnds)
            Finish();
    }

    /// <summary>
    /// Needs a running training, which both callers have checked.
    /// </summary>
    private void Finish()
    {
        var id = Roster.Training!.Value;
        // Must be read before the level rises, or it would give the experience of the level after.
        var xp = Next(id)?.XP ?? 0;
        Roster.Training = null;
        Roster.Levels[id] = Roster.Levels.GetValueOrDefault(id) + 1;
        Get<Career>().Gain((uint)xp);
    }

    private void TrainQuickly(uint id, int steps)
    {
        // Only the highest level is looked up here, so the table must have no gaps below it.
        if (Roster.Training == null && steps is >= FewestQuickSteps and <= MostQuickSteps && Next(id, steps) != null
            && StaticData.QuickTrainingDiscounts.FirstOrDefault(row => row.LevelCount == steps) is { } discount)
        {
            // An officer at level 2 who takes 3 steps gets the rows for levels 3, 4 and 5.
            var rows = Enumerable.Range(1, steps).Select(step => Next(id, step)!).ToList();
            // Each row's price is converted by itself, but the training times are added up first
            // and converted once.
            var price = rows.Sum(row => HardCurrency.ConvertToHC(1 - discount.PriceMultiplier, new Price(row.Currency, row.Price)))
                + HardCurrency.TimeToHC(rows.Sum(row => (int)Seconds(row)), discount.TrainingTimeMultiplier);
            if (Get<Wallet>().Pay(ResourceType.Type.HC, price))
            {
                Roster.Levels[id] = Roster.Levels.GetValueOrDefault(id) + steps;
                Get<Career>().Gain((uint)rows.Sum(row => row.XP));
                return;
            }
        }
        Get<Wallet>().SendBalances();
        SendCrew();
    }
}
