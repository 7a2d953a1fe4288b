/*
 * Sets the text once at the start. A kill limit above zero comes first, with the number as the
 * text's argument; otherwise FFA has a fixed text, and other match types use their mode's name.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Match;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows the goal of the battle below the clock.</summary>
public sealed class MatchGoal : Behaviour
{
    [Bound] private TextLocalizer m_text = null!;

    protected override void OnStart()
    {
        var rules = PlayedMap.ArenaRules;
        if (rules is { kill_limitSpecified: true, kill_limit: > 0 })
            m_text.SetTextAndArguments("MT_FIRST_TO", rules.kill_limit);
        else
            m_text.TextID = rules.MatchType() == Match.FFA ? "MT_GAME_MODE_FFA" : rules.GetGameModeName();
    }
}
