using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>The live events. The casual battle is one that never ends: it is what a new captain plays first.</summary>
[HubOrder(HubStep.Events)]
public sealed class Events : Feature
{
    public const uint CasualId = 1;

    protected internal override void EnterHub() => Send(new AddEvent
    {
        event_id = CasualId,
        state = EventState.State.ACTIVE,
        state_end_frame = Session.FrameAt(UtcNow.AddDays(30)),
        client_data = new EventClientData
        {
            event_name = "MT_CASUAL",
            event_game_mode_info = "MI_CASUAL_INFO",
            event_icon = "models/twin-cannon",
            top_background = "",
            bottom_background = "",
            gradient = "",
            banner_text = "",
            banner_background_image = "",
            show_in_battle_menu = true,
            direct_to_queue = true,
            semi_permanent = true,
            min_level = 1,
            game_mode_data = new EventClientData.GameModeModuleClientData
            {
                arena_rules = BattleRules.Casual,
                description = "MI_CASUAL_INFO",
                fleeting = true,
            },
        },
    });

    /// <summary>The rules of an event's battles; null if there is no such event.</summary>
    public ArenaRules? RulesOf(uint id) => id == CasualId ? BattleRules.Casual : null;
}
