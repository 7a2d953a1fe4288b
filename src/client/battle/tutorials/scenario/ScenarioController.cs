using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Scenario;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>
/// Keeps the list of scripted battles that the server offers, and shows the prompts of the current one. A prompt that can't be shown is
/// reported as done, since the script would wait for it forever.
/// </summary>
public sealed class ScenarioController : SingletonBehaviour<ScenarioController>
{
    private sealed class State : Dictionary<uint, AddScenario.Scenario>;

    /// <summary>The templates of all prompts by the server's names for them. Those names are never used as paths themselves.</summary>
    private static readonly Dictionary<string, string> s_prompts = new() { ["gui/hold"] = "HoldPrompt", ["ring"] = "RingPrompt" };

    [Bound] private SceneObject? m_canvas;
    [Bound] private SceneObject? m_combatControls;
    [Bound] private SceneObject? m_captureArea;

    /// <summary>The number of prompts that currently hide the controls.</summary>
    private int m_hidingPrompts;

    /// <summary>The scripted battles by their ids. The server sends them again with every map.</summary>
    public static IReadOnlyDictionary<uint, AddScenario.Scenario> Scenarios => Account.Current.Get<State>();

    protected override void OnCreate()
    {
        base.OnCreate();
        Account.Current.Get<State>().Clear();
        this.Listen<AddScenario>(OnAddScenario);
        if (PlayedMap.MapData?.Type != MapType.Type.SCENARIO)
            return;
        m_captureArea?.Active = false;
        this.Listen<ShowTutorial>(Show);
    }

    private static void OnAddScenario(AddScenario msg)
    {
        foreach (var scenario in msg.scenarios)
            Account.Current.Get<State>()[scenario.id] = scenario;
    }

    private void Show(ShowTutorial message)
    {
        var id = message.tutorial_id ?? "";
        SceneObject? made = null;
        try
        {
            made = Content.Load<SceneObject>(s_prompts[id])!.CopyDetached();
            if (id.StartsWith("gui/", StringComparison.Ordinal))
                made.SetParent(m_canvas);
            else
                Scenes.Add(made);
            var prompt = made.GetAllInChildren<Behaviour>(true).OfType<IScenarioTutorial>().First();
            prompt.Configure(message);
            prompt.Complete.AddListener(() => End(id, made, prompt.HideCombatHUD));
            if (prompt.HideCombatHUD)
                ChangeHidingPrompts(1);
            made.Active = true;
            Log.Info($"Showing scenario tutorial '{id}'");
        }
        catch (Exception e)
        {
            Log.Error($"Scenario tutorial '{id}' can't be shown: {e.Message}");
            End(id, made, false);
        }
    }

    private void ChangeHidingPrompts(int more)
    {
        m_hidingPrompts += more;
        m_combatControls?.Active = m_hidingPrompts == 0;
    }

    private void End(string id, SceneObject? prompt, bool wasHiding)
    {
        if (prompt.IsAlive())
            prompt.Destroy();
        var done = new ClientScenarioTrigger { trigger_id = ConditionType.Type.TUTORIAL_COMPLETE };
        done.string_params.Add(id);
        RealtimeConnection.Send(done);
        if (wasHiding)
            ChangeHidingPrompts(-1);
    }
}
