using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Audio;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>
/// Keeps the player's crew members, and starts and ends their training. The client computes the server frame at which a training ends, and completes it
/// then; messages of the server correct that. This object also exists during battles, so that a training can end there.
/// </summary>
public sealed class CrewController : SingletonBehaviour<CrewController>
{
    public const int AdWatchSkipTrainingTimeSec = 180;


    public static readonly ZorthEvent OnChanged = new();
    public static readonly ZorthEvent OnCrewLevelChanged = new();
    public static readonly ZorthEvent OnTrainingStarted = new();
    public static readonly ZorthEvent OnTrainingCompleted = new();
    public static readonly ZorthEvent OnTalentSelected = new();
    public static readonly ZorthEvent OnCrewSelected = new();

    private sealed class State
    {
        public Dictionary<uint, CrewMember>? Crew;
        public CrewMember? CurrentlyTraining;
        public int CurrentlyTrainingDuration;
        public DateTime TrainingFinishes;
        public uint? LastTrained;

        /// <summary>Whether the frame at which the training ends is out of date. Each map counts its own frames, so the server has to send it again.</summary>
        public bool IsEndUnknown;
    }

    private static State My => Account.Current.Get<State>();

    /// <summary>All crew members by id; null until the server has sent them.</summary>
    public static Dictionary<uint, CrewMember>? Crew => My.Crew;

    public static bool DebugDisableCaptainLevelPopUp { get; set; }

    /// <summary>When the current training ends, in local time.</summary>
    public static DateTime TrainingFinishes => My.TrainingFinishes;

    /// <summary>The id of the crew member who completed a training last in this session.</summary>
    public static uint? LastTrained => My.LastTrained;

    private static uint Frame => RealtimeConnection.Instance?.Frame.Id ?? 0;

    protected override void OnStart()
    {
        this.Listen<Self>(_ => My.IsEndUnknown = IsTraining() && !Account.Current.IsMapShown);
        this.Listen<Proto.Crew>(Receive);
        this.Listen<CrewTraining>(OnCrewTraining);
        this.Listen<CaptainLevelUp>(OnCaptainLevelUp);
        this.Listen(LocalNotifications.OnGather, OnGatherReminders);
    }

    private static void OnGatherReminders()
    {
        if (!ZorthOptions.GetBool("notifications.training_complete") || CurrentlyTraining() is not { } member || CrewRow.Get(member.id) is not { } row)
            return;
        var text = Localization.Instance.Get("LOCAL_NOTIFICATION_CREW_READY_TRAINING")!;
        var level = (member.level + 1).ToString(CultureInfo.CurrentCulture);
        LocalNotifications.Enqueue(text.Replace("{0}", Localization.Instance.Get(row.Name)).Replace("{1}", level), TrainingFinishes);
    }

    protected override void OnUpdate()
    {
        // Not behind a loading screen, where the player wouldn't see it.
        if (Account.Current.IsMapShown && !My.IsEndUnknown && My.CurrentlyTraining is { } member && Frame >= member.training_finishes_at)
            TrainingCompleted();
    }

    private static CrewLevelRow NextRow(uint id, int steps = 1) =>
        CrewTrainingCosts.LevelRow(id, GetLevel(id) + steps) ?? throw new InvalidOperationException($"Crew member {id} has no further level");

    /// <summary>The row of a crew member's next level, with its price and time; null at the highest level.</summary>
    public static CrewLevelRow? NextLevel(uint id) => CrewTrainingCosts.LevelRow(id, GetLevel(id) + 1);

    private static float SecondsTo(uint frame) => (int)(frame - Frame) / (float)Frames.PerSecond;

    /// <summary>Replaces all crew members by those of the server's message.</summary>
    public void Receive(Proto.Crew msg)
    {
        var trained = CurrentlyTraining();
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
        // The training has ended while a map was being loaded.
        if (trained != null && !IsTraining(trained.id) && Crew!.TryGetValue(trained.id, out var now) && now.level == trained.level + 1)
            ShowCompleted(CrewTrainingCosts.LevelRow(now.id, (int)now.level)?.XP ?? 0, CrewRow.Get(now.id));
    }

    public static void Clear()
    {
        My.Crew = [];
        CrewTalents.UniqueTalents.Clear();
        CrewTalents.CrewPerks.Clear();
        (My.CurrentlyTraining, My.CurrentlyTrainingDuration, My.IsEndUnknown) = (null, 0, false);
    }

    /// <summary>Collects the talents of all crew members.</summary>
    public static void GatherTalents()
    {
        CrewTalents.UniqueTalents.Clear();
        CrewTalents.CrewPerks.Clear();
        foreach (var member in Crew!.Values)
        {
            for (var level = 1; level <= member.level; level++)
                AddTalent(member.id, level);
        }
        CrewTalents.OnTalentsChanged.Invoke();
    }

    /// <summary>Adds the talent of one level.</summary>
    private static void AddTalent(uint id, int level)
    {
        if (CrewTrainingCosts.LevelRow(id, level) is not { Talents: [var talent, ..] })
            return;
        CrewTalents.UniqueTalents.Add(talent);
        CrewTalents.CrewPerks.AddRange(TalentRow.Get(talent).PerkID.Select(CrewPerksRow.GetOrDefault).OfType<CrewPerksRow>());
    }

    private static void Train(CrewMember member, uint finishesAt)
    {
        member.training_finishes_at = finishesAt;
        (My.CurrentlyTraining, My.IsEndUnknown) = (member, false);
        My.TrainingFinishes = GameTime.LocalNow.DateTime.AddSeconds(Math.Ceiling(SecondsTo(finishesAt)));
        My.CurrentlyTrainingDuration = CrewTrainingCosts.LevelRow(member.id, (int)member.level + 1) is { } row ? GetTrainingTime(row) : 0;
    }

    public static void OnCrewTrainingImpl(CrewTraining record) => Train(Crew![record.crew_member_id], record.finishes_at);

    private void OnCrewTraining(CrewTraining msg)
    {
        if (IsTraining(msg.crew_member_id))
            OnCrewTrainingImpl(msg);
    }

    private void OnCaptainLevelUp(CaptainLevelUp msg)
    {
        if (!DebugDisableCaptainLevelPopUp)
            CaptainLevelUpDialog.ShowNew();
    }

    public static bool IsTraining() => My.CurrentlyTraining != null;

    public static bool IsTraining(uint id) => My.CurrentlyTraining?.id == id;

    public static CrewMember? CurrentlyTraining() => My.CurrentlyTraining;

    /// <summary>The whole duration of the current training in seconds.</summary>
    public static int GetCurrentTrainingTime() => My.CurrentlyTrainingDuration;

    /// <summary>The progress of the current training, from 0 to 1.</summary>
    public static float TrainingProgress => Math.Clamp(1 - TrainingTimeRemaining() / Math.Max(1f, My.CurrentlyTrainingDuration), 0, 1);

    /// <summary>The frames of the server in which the current training begins and ends. One that the server has begun a moment ahead begins now.</summary>
    public static (uint Begin, uint End) TrainingFrames
    {
        get
        {
            var end = My.CurrentlyTraining?.training_finishes_at ?? 0;
            var begin = end - (uint)My.CurrentlyTrainingDuration * Frames.PerSecond;
            return ((int)(Frame - begin) < 0 ? Frame : begin, end);
        }
    }

    /// <summary>In seconds.</summary>
    public static int TrainingTimeRemaining() => My.CurrentlyTraining is { } member ? Math.Max(0, (int)MathF.Ceiling(SecondsTo(member.training_finishes_at))) : 0;

    public static int GetLevel(uint id) => (int)Crew![id].level;

    public static int GetMaxLevel(uint id)
    {
        var name = CrewRow.Get(id).IDText;
        return StaticData.CrewLevels.Where(row => row.IDText == name).Max(row => row.Level);
    }

    public static int GetTrainingTime(CrewLevelRow row) => CrewTrainingCosts.TrainingSeconds(row, Account.Current.IsPremium());

    public static bool HasTalent(string talent) => CrewTalents.UniqueTalents?.Contains(talent) == true;

    public static void NotifyAll() => OnChanged.Invoke();

    /// <summary>Starts the training for a crew member's next level. The caller has already subtracted the price.</summary>
    public static void StartTraining(uint id)
    {
        RealtimeConnection.Send(new TrainCrew { crew_member_id = id });
        OnTrainingStarted.Invoke();
        Account.Current.OnEntered.Invoke(TutorialRow.Trigger.START_TRAINING_CREW_LEVEL);
        var time = GetTrainingTime(NextRow(id));
        OnCrewTrainingImpl(new CrewTraining { crew_member_id = id, finishes_at = Frame + (uint)time * Frames.PerSecond });
        NotifyAll();
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CrewTrainingStartEvent);
    }

    /// <summary>Completes the current training.</summary>
    public static void TrainingCompleted()
    {
        if (My.CurrentlyTraining is not { } member)
            return;
        member.training_finishes_atSpecified = false;
        member.level++;
        (My.CurrentlyTraining, My.CurrentlyTrainingDuration) = (null, 0);
        AddTalent(member.id, (int)member.level);
        RaiseCompleted(CrewTrainingCosts.LevelRow(member.id, (int)member.level)?.XP ?? 0, CrewRow.Get(member.id));
    }

    private static void RaiseCompleted(int xp, CrewRow member)
    {
        My.LastTrained = member.ID;
        OnChanged.Invoke();
        OnCrewLevelChanged.Invoke();
        OnTrainingCompleted.Invoke();
        Account.Current.OnEntered.Invoke(TutorialRow.Trigger.LEVEL_CREW);
        CrewTalents.OnTalentsChanged.Invoke();
        ShowCompleted(xp, member);
    }

    private static void ShowCompleted(int xp, CrewRow member)
    {
        CrewCompletedPopup.ShowLevelUp(xp, member.Icon);
        AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.CrewLevelupEvent);
    }

    /// <summary>The price in pearls of ending the current training at once.</summary>
    public static int GetHurryPrice() =>
        My.CurrentlyTraining is { } member ? CrewTrainingCosts.FinishPrice(member.id, (int)member.level, TrainingTimeRemaining(), Account.Current.IsPremium()) : 0;

    [Door("hurry-training")]
    public static void HurryTraining()
    {
        if (My.CurrentlyTraining is not { } member)
            return;
        var price = GetHurryPrice();
        ZorthResources.Spend(() =>
        {
            // The player had to buy pearls first, and the training has ended meanwhile. The server takes no pearls without this request.
            if (My.CurrentlyTraining != member)
                return;
            RealtimeConnection.Send(new HurryCrewTraining { crew_member_id = member.id });
            TrainingCompleted();
        }, null, new Price(ResourceType.Type.HC, price));
    }

    /// <summary>Shortens the current training after the player has watched a video. True if that has ended it.</summary>
    public static bool ReduceTrainingTimeAfterAdWatch()
    {
        if (My.CurrentlyTraining is not { } member)
            return false;
        var remaining = (int)MathF.Ceiling(SecondsTo(member.training_finishes_at));
        Log.Info($"{My.CurrentlyTrainingDuration} : {remaining}");
        var left = remaining - AdWatchSkipTrainingTimeSec;
        if (left < 1)
        {
            RealtimeConnection.Send(new HurryCrewTraining { crew_member_id = member.id });
            TrainingCompleted();
            return true;
        }
        RealtimeConnection.Send(new HurryCrewTraining { crew_member_id = member.id, is_ad_watch = true, reduce_training_time = AdWatchSkipTrainingTimeSec });
        member.training_finishes_at = Frame + (uint)left * Frames.PerSecond;
        NotifyAll();
        return false;
    }

    /// <summary>How many levels of a crew member the player could buy at once.</summary>
    public static int MaxQuickTrainSteps(uint crewId) => Math.Min(GetMaxLevel(crewId) - GetLevel(crewId), CrewTrainingCosts.MaxQuickSteps);

    public static bool CanQuickTrain(uint crewId) => CanQuickTrain(crewId, CrewTrainingCosts.MinQuickSteps);

    public static bool CanQuickTrain(uint crewId, int upgradeSteps) =>
        upgradeSteps is >= CrewTrainingCosts.MinQuickSteps and <= CrewTrainingCosts.MaxQuickSteps && GetMaxLevel(crewId) >= GetLevel(crewId) + upgradeSteps;

    public static int GetQuickTrainXP(uint crewId, int upgradeSteps) => Enumerable.Range(1, upgradeSteps).Sum(step => NextRow(crewId, step).XP);

    public static int GetQuickTrainPriceHC(uint crewId, int upgradeSteps) =>
        CrewTrainingCosts.QuickPrice([.. Enumerable.Range(1, upgradeSteps).Select(step => NextRow(crewId, step))], Account.Current.IsPremium());

    /// <summary>Buys several levels of a crew member at once, for pearls.</summary>
    public static void QuickTrain(CrewRow crewRow, int upgradeSteps)
    {
        var (price, xp, before) = (GetQuickTrainPriceHC(crewRow.ID, upgradeSteps), GetQuickTrainXP(crewRow.ID, upgradeSteps), GetLevel(crewRow.ID));
        ZorthResources.Spend(() =>
        {
            // Again, this may have changed while the player bought pearls.
            if (IsTraining() || GetLevel(crewRow.ID) != before)
                return;
            RealtimeConnection.Send(new QuickTrainCrew { crew_member_id = crewRow.ID, levels = (uint)upgradeSteps });
            var member = Crew![crewRow.ID];
            member.training_finishes_atSpecified = false;
            for (var step = 0; step < upgradeSteps; step++)
                AddTalent(member.id, (int)++member.level);
            RaiseCompleted(xp, crewRow);
        }, null, new Price(ResourceType.Type.HC, price));
    }

    /// <summary>Whether the player could start and pay a training now.</summary>
    public static bool CanTrain() => Crew != null && !IsTraining() && Crew.Keys.Any(CanTrain);

    /// <summary>Whether the player has the level and the money for a crew member's next level.</summary>
    public static bool CanTrain(uint id) => NextLevel(id) is { } row && row.CaptainRequirement <= Captain.Level && row.Price <= ZorthResources.Get(row.Currency);

    public static bool CanTrainAndCanAfford() => CanTrain();

    public static bool IsCrewMaxLevel() => IsCaptainMaxLevel(Captain.Level) && Crew?.Values.All(member => member.level >= GetMaxLevel(member.id)) == true;

    public static uint CaptainXP(uint level) => CaptainCurve.CaptainXP(Captain.XP, level);

    public static uint CaptainXPMax(uint level) => CaptainCurve.CaptainXPMax(level);

    public static uint CaptainLevel(uint xp) => CaptainCurve.CaptainLevel(xp);

    public static bool IsCaptainMaxLevel(uint level) => CaptainCurve.IsCaptainMaxLevel(level);
}
