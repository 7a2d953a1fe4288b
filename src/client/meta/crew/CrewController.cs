using Zorth.Audio;
using Zorth.Battle;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Net;
using Zorth.Prices;
using Zorth.Proto;
using Zorth.Tables;
using Zorth.UI;
using Control = Zorth.Proto.Channel.Semantic;

namespace Zorth.Meta;

/// <summary>
/// The client's copy of the officers. A training is foretold as a frame of the server's clock and ends by itself when that
/// comes; the server's messages correct it. What is known outlives the scene, the object only hears and counts.
/// </summary>
public sealed class CrewController : SingletonBehaviour<CrewController>
{
    public const int AD_WATCH_SKIP_TRAINING_TIME_SEC = 180;

    private const uint FramesPerSecond = 30;

    public static readonly ZorthEvent OnChanged = new();
    public static readonly ZorthEvent OnCaptainLevelChanged = new();
    public static readonly ZorthEvent OnCrewLevelChanged = new();
    public static readonly ZorthEvent OnTalentsChanged = new();
    public static readonly ZorthEvent OnTrainingStarted = new();
    public static readonly ZorthEvent OnTrainingCompleted = new();
    public static readonly ZorthEvent OnTalentSelected = new();
    public static readonly ZorthEvent OnCrewSelected = new();

    private static CrewMember? sm_currentlyTraining;
    private static int sm_currentlyTrainingDuration;

    /// <summary>Every officer by id; null before the server has told.</summary>
    public static Dictionary<uint, CrewMember>? Crew { get; private set; }

    public static HashSet<string>? UniqueTalents { get; private set; }

    /// <summary>What the officers add, once for every level that grants it.</summary>
    public static List<CrewPerksRow>? CrewPerks { get; private set; }

    public static bool DebugDisableCaptainLevelPopUp { get; set; }

    /// <summary>By the player's own clock, for a reminder.</summary>
    public static DateTime TrainingFinishes { get; private set; }

    private static uint Frame => RealtimeConnection.Instance?.Frame.Id ?? 0;

    protected override void OnStart()
    {
        RealtimeConnection.AddListener<Proto.Crew>(Receive);
        RealtimeConnection.AddListener<CrewTraining>(OnCrewTraining);
        RealtimeConnection.AddListener<CaptainLevelUp>(OnCaptainLevelUp);
        RealtimeConnection.AddListener<Proto.CaptainLevel>(OnCaptainLevel);
    }

    protected override void OnDestroy()
    {
        RealtimeConnection.RemoveListenersForTarget(this);
        base.OnDestroy();
    }

    protected override void OnUpdate()
    {
        // Nothing ends behind a loading screen.
        if (InstanceController.Instance is { ShowMapReceived: true } && sm_currentlyTraining is { } member && Frame >= member.training_finishes_at)
            TrainingCompleted();
    }

    private static CrewLevelRow NextRow(uint id, int steps = 1) => OfficerTraining.LevelRow(id, GetLevel(id) + steps) ?? throw new InvalidOperationException($"Officer {id} has no further level");

    /// <summary>What the next level takes; null at the highest.</summary>
    public static CrewLevelRow? NextLevel(uint id) => OfficerTraining.LevelRow(id, GetLevel(id) + 1);

    private static float SecondsTo(uint frame) => (int)(frame - Frame) / (float)FramesPerSecond;

    public void Receive(Proto.Crew msg)
    {
        Clear();
        foreach (var row in StaticData.Crew)
        {
            if (!row.Obsolete)
                Crew![row.ID] = new CrewMember { id = row.ID, level = 0 };
        }
        foreach (var member in msg.members)
        {
            Crew![member.id] = member;
            if (member.training_finishes_atSpecified)
                Train(member, member.training_finishes_at);
        }
        GatherTalents();
        OnChanged.Invoke();
        OnCrewLevelChanged.Invoke();
    }

    public static void Clear()
    {
        (Crew, UniqueTalents, CrewPerks) = ([], [], []);
        (sm_currentlyTraining, sm_currentlyTrainingDuration) = (null, 0);
    }

    public static void GatherTalents()
    {
        UniqueTalents = [];
        CrewPerks = [];
        foreach (var member in Crew!.Values)
        {
            for (var level = 1; level <= member.level; level++)
                Learn(member.id, level);
        }
        OnTalentsChanged.Invoke();
    }

    private static void Learn(uint id, int level)
    {
        if (OfficerTraining.LevelRow(id, level) is not { Talents: [var talent, ..] })
            return;
        UniqueTalents!.Add(talent);
        CrewPerks!.AddRange(TalentRow.Get(talent).PerkID.Select(CrewPerksRow.GetOrDefault).OfType<CrewPerksRow>());
    }

    private static void Train(CrewMember member, uint finishesAt)
    {
        member.training_finishes_at = finishesAt;
        sm_currentlyTraining = member;
        TrainingFinishes = DateTime.Now.AddSeconds(Math.Ceiling(SecondsTo(finishesAt)));
        sm_currentlyTrainingDuration = OfficerTraining.LevelRow(member.id, (int)member.level + 1) is { } row ? GetTrainingTime(row) : 0;
    }

    public static void OnCrewTrainingImpl(CrewTraining record) => Train(Crew![record.crew_member_id], record.finishes_at);

    // Listeners are removed by their object: none of these may be static.
    private void OnCrewTraining(CrewTraining msg)
    {
        if (IsTraining(msg.crew_member_id))
            OnCrewTrainingImpl(msg);
    }

    private void OnCaptainLevel(Proto.CaptainLevel msg)
    {
        (Captain.Level, Captain.XP) = (msg.level, msg.xp);
        OnCaptainLevelChanged.Invoke();
    }

    private void OnCaptainLevelUp(CaptainLevelUp msg)
    {
        (Captain.Level, Captain.XP) = (msg.level, msg.xp);
        if (!DebugDisableCaptainLevelPopUp)
            CaptainLevelUpDialog.ShowNew();
        OnCaptainLevelChanged.Invoke();
    }

    public static bool IsTraining() => sm_currentlyTraining != null;

    public static bool IsTraining(uint id) => sm_currentlyTraining?.id == id;

    public static CrewMember? CurrentlyTraining() => sm_currentlyTraining;

    /// <summary>Seconds that the training in progress takes in all.</summary>
    public static int GetCurrentTrainingTime() => sm_currentlyTrainingDuration;

    public static int TrainingTimeRemaining() => sm_currentlyTraining is { } member ? Math.Max(0, (int)MathF.Ceiling(SecondsTo(member.training_finishes_at))) : 0;

    public static int GetLevel(uint id) => (int)Crew![id].level;

    public static int GetMaxLevel(uint id)
    {
        var name = CrewRow.Get(id).IDText;
        return StaticData.CrewLevels.Where(row => row.IDText == name).Max(row => row.Level);
    }

    public static int GetTrainingTime(CrewLevelRow row) => OfficerTraining.Time(row, InstanceController.IsPremium());

    public static bool HasTalent(string talent) => UniqueTalents?.Contains(talent) == true;

    public static void NotifyAll() => OnChanged.Invoke();

    /// <summary>Asks for an officer's next level, whose price the caller has taken.</summary>
    public static void StartTraining(uint id)
    {
        RealtimeConnection.Send(new TrainCrew { crew_member_id = id }, Control.Control);
        OnTrainingStarted.Invoke();
        var time = GetTrainingTime(NextRow(id));
        OnCrewTrainingImpl(new CrewTraining { crew_member_id = id, finishes_at = Frame + (uint)time * FramesPerSecond });
        NotifyAll();
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CrewTrainingStartEvent);
    }

    public static void TrainingCompleted()
    {
        if (sm_currentlyTraining is not { } member)
            return;
        member.training_finishes_atSpecified = false;
        member.level++;
        (sm_currentlyTraining, sm_currentlyTrainingDuration) = (null, 0);
        Learn(member.id, (int)member.level);
        Announce(OfficerTraining.LevelRow(member.id, (int)member.level)?.XP ?? 0, CrewRow.Get(member.id));
    }

    private static void Announce(int xp, CrewRow officer)
    {
        OnChanged.Invoke();
        OnCrewLevelChanged.Invoke();
        OnTrainingCompleted.Invoke();
        OnTalentsChanged.Invoke();
        CrewCompletedPopup.ShowLevelUp(xp, officer.Icon);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CrewLevelupEvent);
    }

    /// <summary>Hard currency that ends the training at once.</summary>
    public static int GetHurryPrice() =>
        sm_currentlyTraining is { } member ? OfficerTraining.HurryPrice(member.id, (int)member.level, TrainingTimeRemaining(), InstanceController.IsPremium()) : 0;

    public static void HurryTraining()
    {
        if (sm_currentlyTraining is not { } member)
            return;
        var price = GetHurryPrice();
        ZorthResources.Spend(() =>
        {
            // Bought late, after the training has ended by itself: what was counted off comes back.
            if (sm_currentlyTraining != member)
            {
                ZorthResources.Add(ResourceType.Type.HC, price, false, true);
                return;
            }
            RealtimeConnection.Send(new HurryCrewTraining { crew_member_id = member.id }, Control.Control);
            TrainingCompleted();
        }, null, new Price(ResourceType.Type.HC, price));
    }

    /// <summary>Takes a watched video's time off; true if that ended the training.</summary>
    public static bool ReduceTrainingTimeAfterAdWatch()
    {
        if (sm_currentlyTraining is not { } member)
            return false;
        var remaining = (int)MathF.Ceiling(SecondsTo(member.training_finishes_at));
        Log.Info($"{sm_currentlyTrainingDuration} : {remaining}");
        var left = remaining - AD_WATCH_SKIP_TRAINING_TIME_SEC;
        if (left < 1)
        {
            RealtimeConnection.Send(new HurryCrewTraining { crew_member_id = member.id }, Control.Control);
            TrainingCompleted();
            return true;
        }
        RealtimeConnection.Send(new HurryCrewTraining { crew_member_id = member.id, is_ad_watch = true, reduce_training_time = AD_WATCH_SKIP_TRAINING_TIME_SEC }, Control.Control);
        member.training_finishes_at = Frame + (uint)left * FramesPerSecond;
        NotifyAll();
        return false;
    }

    public static int MaxQuickTrainSteps(uint crewId) => Math.Min(GetMaxLevel(crewId) - GetLevel(crewId), OfficerTraining.MostQuickSteps);

    public static bool CanQuickTrain(uint crewId) => CanQuickTrain(crewId, OfficerTraining.FewestQuickSteps);

    public static bool CanQuickTrain(uint crewId, int upgradeSteps) =>
        upgradeSteps is >= OfficerTraining.FewestQuickSteps and <= OfficerTraining.MostQuickSteps && GetMaxLevel(crewId) >= GetLevel(crewId) + upgradeSteps;

    public static int GetQuickTrainXP(uint crewId, int upgradeSteps) => Enumerable.Range(1, upgradeSteps).Sum(step => NextRow(crewId, step).XP);

    public static int GetQuickTrainPriceHC(uint crewId, int upgradeSteps) =>
        OfficerTraining.QuickPrice([.. Enumerable.Range(1, upgradeSteps).Select(step => NextRow(crewId, step))], InstanceController.IsPremium());

    /// <summary>Buys several levels at once.</summary>
    public static void QuickTrain(CrewRow crewRow, int upgradeSteps)
    {
        var (price, xp) = (GetQuickTrainPriceHC(crewRow.ID, upgradeSteps), GetQuickTrainXP(crewRow.ID, upgradeSteps));
        ZorthResources.Spend(() =>
        {
            RealtimeConnection.Send(new QuickTrainCrew { crew_member_id = crewRow.ID, levels = (uint)upgradeSteps }, Control.Control);
            var member = Crew![crewRow.ID];
            member.training_finishes_atSpecified = false;
            for (var step = 0; step < upgradeSteps; step++)
                Learn(member.id, (int)++member.level);
            Announce(xp, crewRow);
        }, null, new Price(ResourceType.Type.HC, price));
    }

    /// <summary>Whether an officer could begin a training that the player can pay.</summary>
    public static bool CanTrain() => Crew != null && !IsTraining() && Crew.Keys.Any(CanTrain);

    /// <summary>Whether the captain's level and purse allow an officer's next level.</summary>
    public static bool CanTrain(uint id) => NextLevel(id) is { } row && row.CaptainRequirement <= Captain.Level && row.Price <= ZorthResources.Get(row.Currency);

    public static bool CanTrainAndCanAfford() => CanTrain();

    public static bool IsCrewMaxLevel() => IsCaptainMaxLevel(Captain.Level) && Crew?.Values.All(member => member.level >= GetMaxLevel(member.id)) == true;

    public static uint CaptainXP(uint level) => CaptainCurve.CaptainXP(Captain.XP, level);

    public static uint CaptainXPMax(uint level) => CaptainCurve.CaptainXPMax(level);

    public static uint CaptainLevel(uint xp) => CaptainCurve.CaptainLevel(xp);

    public static bool IsCaptainMaxLevel(uint level) => CaptainCurve.IsCaptainMaxLevel(level);
}
