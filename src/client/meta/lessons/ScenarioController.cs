using Zorth.Scenario;

namespace Zorth.Meta;

/// <summary>The scripted battles that the server of this map offers.</summary>
public static class ScenarioController
{
    /// <summary>By id; told anew with every map.</summary>
    public static readonly Dictionary<uint, AddScenario.Scenario> Scenarios = [];
}
