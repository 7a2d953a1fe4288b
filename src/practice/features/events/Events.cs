using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>
/// Sends the client the events in which it can fight now, and knows their rules and maps. Casual battles are an event that never ends; on some days
/// of the week there is one with another mode.
/// </summary>
[HubOrder(HubStep.Events)]
public sealed class Events : Feature
{
    public const uint CasualId = 1;
    public const uint FreeForAllId = 2;

    /// <param name="Name">Text id of the name.</param>
    /// <param name="Info">Text id of the description.</param>
    /// <param name="MinLevel">The captain level from which on players see the event.</param>
    /// <param name="Day">The day on which it takes place each week; null for every day.</param>
    private sealed record EventDefinition(uint Id, string Name, string Info, string Icon, string Background, Func<ArenaRules> Rules, uint MinLevel, DayOfWeek? Day = null);

    private static readonly EventDefinition[] s_events =
    [
        new(CasualId, "MT_CASUAL", "MI_CASUAL_INFO", "models/twin-cannon", "modes/casual", () => BattleRules.Casual, 1),
        // The client shows it on the days that its configuration names.
        new(FreeForAllId, "MT_GAME_MODE_FFA", "MI_FREE_FOR_ALL_INFO", "signs/battle", "modes/alone", () => BattleRules.FreeForAll, 5),
        new(3, "GAME_MODE_TEAM_DEATHMATCH", "MI_DEATHMATCH_INFO", "signs/sink", "modes/sink", () => BattleRules.Deathmatch, 4, DayOfWeek.Wednesday),
        new(4, "GAME_MODE_POINT_CONTROL", "MI_POINT_CONTROL_INFO", "signs/capture", "modes/point", () => BattleRules.PointControl(), 4, DayOfWeek.Saturday),
        new(5, "GAME_MODE_CAPTURE_THE_FLAG", "MI_CAPTURE_THE_FLAG_INFO", "signs/flag", "modes/flags", () => BattleRules.CaptureTheFlag, 4, DayOfWeek.Sunday),
    ];

    /// <summary>Pages that explain an event that lasts for a day, with the text id of each one's title.</summary>
    private static readonly (string Icon, string TitleId)[] s_pages = [("life-ring", "EVENT_RETURN"), ("models/coins", "EVENT_PAY"), ("signs/calendar", "EVENT_TODAY")];

    private IEnumerable<EventDefinition> Today => s_events.Where(e => e.Day == null || e.Day == UtcNow.DayOfWeek);

    /// <summary>The events that were sent to the client.</summary>
    private readonly HashSet<EventDefinition> m_sent = [];

    protected internal override void EnterHub()
    {
        m_sent.Clear();
        Refresh();
    }

    protected internal override void Refresh()
    {
        foreach (var ended in m_sent.Except(Today).ToArray())
        {
            m_sent.Remove(ended);
            Send(new RemoveEvent { event_id = ended.Id });
        }
        foreach (var e in Today.Where(m_sent.Add).ToArray())
            Send(ToMessage(e));
    }

    private AddEvent ToMessage(EventDefinition definition)
    {
        var message = Describe(definition);
        // Events that last for a day show an explanation before the queue.
        if (definition.Day != null)
        {
            message.client_data.direct_to_queue = false;
            message.client_data.event_info.AddRange(s_pages.Select(page => new EventClientData.EventInfo { icon = page.Icon, title = page.TitleId, description = page.TitleId + "_TEXT" }));
        }
        message.client_data.game_mode_data!.map_rotation.AddRange(MapsFor(definition.Rules()).Select(map => map.ID));
        return message;
    }

    private AddEvent Describe(EventDefinition definition) => new()
    {
        event_id = definition.Id,
        state = EventState.State.ACTIVE,
        state_end_frame = Session.FrameAt(definition.Day == null ? UtcNow.AddDays(30) : new DateTimeOffset(UtcNow.Date.AddDays(1), TimeSpan.Zero)),
        client_data = new EventClientData
        {
            event_name = definition.Name,
            event_game_mode_info = definition.Info,
            event_icon = definition.Icon,
            top_background = definition.Background,
            bottom_background = "",
            gradient = "",
            banner_text = "",
            banner_background_image = "",
            show_in_battle_menu = true,
            direct_to_queue = true,
            semi_permanent = definition.Day == null,
            min_level = definition.MinLevel,
            game_mode_data = new EventClientData.GameModeModuleClientData
            {
                arena_rules = definition.Rules(),
                description = definition.Info,
                // A free for all has no sides, so friends can't join it together.
                fleeting = definition.Id != FreeForAllId,
            },
        },
    };

    /// <summary>Returns the rules of an event's battles; null if the event isn't running. Includes the weekend event.</summary>
    public ArenaRules? RulesOf(uint id) => Today.FirstOrDefault(e => e.Id == id)?.Rules() ?? Get<Weekend>().RulesOf(id);

    /// <summary>Returns the maps of a mode that the player's best infamy has unlocked; all maps of the mode if there are none.</summary>
    public List<MapRow> MapsFor(ArenaRules rules)
    {
        var mode = BattleRules.ModeOf(rules);
        var all = StaticData.Maps.Where(row => row.Type == MapType.Type.ARENA && MapFiles.Load(row.FileName)?.Modes.Contains(mode) == true).ToList();
        var unlocked = all.Where(row => row.InArenaRotation == true && (row.MinimumRating ?? 0) <= Get<Achievements>().BestInfamy).ToList();
        return unlocked.Count == 0 ? all : unlocked;
    }
}
