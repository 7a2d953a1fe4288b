using Zorth.Engine;
using Zorth.Net;
using Zorth.Scenario;

namespace Zorth.Meta;

/// <summary>The scripted battles that the server of this map offers.</summary>
public sealed class ScenarioController : Behaviour
{
    /// <summary>By id; told anew with every map.</summary>
    public static readonly Dictionary<uint, AddScenario.Scenario> Scenarios = [];

    protected override void OnCreate()
    {
        Scenarios.Clear();
        this.Listen<AddScenario>(OnAddScenario);
    }

    private static void OnAddScenario(AddScenario message)
    {
        foreach (var scenario in message.scenarios)
            Scenarios[scenario.id] = scenario;
    }
}
