using Zorth.Data;
using Zorth.Rules.Tables;
using Zorth.Scenario;

namespace Zorth.Practice;

/// <summary>Shows developers the steps of a tutorial on scenario maps. Each is sent when the client reports that the one before is done.</summary>
[HubOrder(HubStep.Scenarios)]
public sealed class Scenarios : Feature
{
    /// <summary>The place to which a step sends the player: its distance ahead of the ship, and its radius.</summary>
    private const float DistanceAhead = 9, Radius = 2.5f;

    /// <summary>Ids of the steps as the client knows them.</summary>
    private static readonly string[] s_steps = ["gui/hold", "ring"];

    private int m_step;

    protected internal override void Start() => On<ClientScenarioTrigger>(message =>
    {
        if (message.trigger_id != ConditionType.Type.TUTORIAL_COMPLETE || message.string_params.FirstOrDefault() != s_steps.ElementAtOrDefault(m_step))
            return;
        m_step++;
        SendStep();
    });

    protected internal override void EnterHub()
    {
        if (!Server.Options.ForDevelopers)
            return;
        var message = new AddScenario();
        message.scenarios.AddRange(StaticData.Maps.Where(row => row.Type == MapType.Type.SCENARIO).Select(row => new AddScenario.Scenario { id = row.ID, name = row.FileName }));
        Send(message);
    }

    protected internal override void EnterBattle()
    {
        m_step = 0;
        SendStep();
    }

    private void SendStep()
    {
        if (Session.Map is not BattleMap map || m_step >= s_steps.Length || StaticData.Maps.First(row => row.ID == map.MapId).Type != MapType.Type.SCENARIO)
            return;
        var step = new ShowTutorial { tutorial_id = s_steps[m_step] };
        if (map.Player.Ship is { State: var at })
            step.@params.AddRange([at.Position.X + MathF.Sin(at.Orientation) * DistanceAhead, at.Position.Z + MathF.Cos(at.Orientation) * DistanceAhead, Radius]);
        Send(step);
    }
}
