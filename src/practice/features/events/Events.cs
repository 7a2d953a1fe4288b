using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Maps;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>
/// Tells the client which live events there are, and chooses their rules and maps. The casual battle is an event that never ends;
/// on some days of the week there are other modes beside it.
/// </summary>
[HubOrder(HubStep.Events)]
public sealed class Events : Feature
{
    public const uint CasualId = 1;
    public const uint FreeForAllId = 2;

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

    private static readonly (string Icon, string Text)[] s_pages = [("life-ring", "EVENT_RETURN"), ("models/coins", "EVENT_PAY"), ("signs/calendar", "EVENT_TODAY")];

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
        foreach (var over in m_sent.Except(Today).ToArray())
        {
            m_sent.Remove(over);
            Send(new RemoveEvent { event_id = over.Id });
        }
        foreach (var e in Today.Where(m_sent.Add).ToArray())
            Send(ToMessage(e));
    }

    private AddEvent ToMessage(EventDefinition definition)
    {
        var message = Describe(definition);
        // What lasts a day only is explained first.
        if (definition.Day != null)
        {
            message.client_data.direct_to_queue = false;
            message.client_data.event_info.AddRange(s_pages.Select(page => new EventClientData.EventInfo { icon = page.Icon, title = page.Text, description = page.Text + "_TEXT" }));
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
                // There is no side to be on together.
                fleeting = definition.Id != FreeForAllId,
            },
        },
    };

    /// <summary>The rules of an event's battles; null if the event isn't running.</summary>
    public ArenaRules? RulesOf(uint id) => Today.FirstOrDefault(e => e.Id == id)?.Rules() ?? Get<Weekend>().RulesOf(id);

    /// <summary>The maps of a mode that the player's rating has unlocked; all maps of the mode if there are none.</summary>
    public List<MapRow> MapsFor(ArenaRules rules)
    {
        var mode = BattleRules.ModeOf(rules);
        var all = StaticData.Maps.Where(row => row.Type == MapType.Type.ARENA && MapFiles.Load(row.FileName)?.Modes.Contains(mode) == true).ToList();
        var open = all.Where(row => row.InArenaRotation == true && (row.MinimumRating ?? 0) <= Get<Achievements>().BestInfamy).ToList();
        return open.Count == 0 ? all : open;
    }
}
