/*
 * Shows its root in the two states after the fighting and hides it on any other arena state
 * message. The score parts have their own switch, set by the match type on each message, so FFA
 * battles show the ending without them.
 */
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Engine;
using Zorth.Rules.Match;
using Match = Zorth.Data.MatchType.Type;
using Phase = Zorth.Proto.ArenaState.State;

namespace Zorth.Client.Battle.Hud;

/// <summary>Shows that the battle has ended, with the score if there are teams.</summary>
public sealed class BattleEndedTimer : Behaviour
{
    [Bound] private SceneObject m_root = null!;
    [Bound] private SceneObject[] m_battleScoreObjects = [];

    protected override void OnEnable() => this.Listen<Proto.ArenaState>(OnArenaState);

    private void OnArenaState(Proto.ArenaState message)
    {
        m_root.Active = message.state is Phase.BATTLE_END or Phase.POST_BATTLE;
        foreach (var part in m_battleScoreObjects)
            part.Active = PlayedMap.ArenaRules.MatchType() != Match.FFA;
    }
}
