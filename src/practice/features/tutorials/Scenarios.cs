using Zorth.Data;
using Zorth.Rules.Tables;
using Zorth.Scenario;

namespace Zorth.Practice;

/// <summary>Gives developers one task after the other in a scenario's battle. The next comes when the client says that the last is done.</summary>
public sealed class Scenarios : Feature
{
    private const float DistanceAhead = 9, Radius = 2.5f;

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
