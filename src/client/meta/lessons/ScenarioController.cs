using Zorth.Engine;
using Zorth.Net;
using Zorth.Scenario;

namespace Zorth.Meta;

/// <summary>The scripted battles that the server of this map offers.</summary>
public sealed class ScenarioController : Behaviour
{
    private sealed class State : Dictionary<uint, AddScenario.Scenario>;

    /// <summary>By id; told anew with every map.</summary>
    public static IReadOnlyDictionary<uint, AddScenario.Scenario> Scenarios => Account.Current.Get<State>();

    protected override void OnCreate()
    {
        Account.Current.Get<State>().Clear();
        this.Listen<AddScenario>(OnAddScenario);
    }

    private static void OnAddScenario(AddScenario msg)
    {
        foreach (var scenario in msg.scenarios)
            Account.Current.Get<State>()[scenario.id] = scenario;
    }
}
