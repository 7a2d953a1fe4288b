using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Scenario;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>
/// Scripted battles: the table of those that the server offers and, in one of them, what the player is asked to do. Whatever can't be shown is
/// told as done, or the script would wait for ever.
/// </summary>
public sealed class ScenarioController : SingletonBehaviour<ScenarioController>
{
    private sealed class State : Dictionary<uint, AddScenario.Scenario>;

    /// <summary>All there is, by the server's name for it: no name from outside is a path.</summary>
    private static readonly Dictionary<string, string> s_prompts = new() { ["gui/hold"] = "HoldPrompt", ["ring"] = "RingPrompt" };

    [Bound] private SceneObject? m_canvas;
    [Bound] private SceneObject? m_combatControls;
    [Bound] private SceneObject? m_captureArea;

    /// <summary>Prompts that are up and keep the controls hidden.</summary>
    private int m_hiding;

    /// <summary>By id; told anew with every map.</summary>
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
                Hide(1);
            made.Active = true;
            Log.Info($"Showing scenario tutorial '{id}'");
        }
        catch (Exception e)
        {
            Log.Error($"Scenario tutorial '{id}' can't be shown: {e.Message}");
            End(id, made, false);
        }
    }

    private void Hide(int more)
    {
        m_hiding += more;
        m_combatControls?.Active = m_hiding == 0;
    }

    private void End(string id, SceneObject? prompt, bool wasHiding)
    {
        if (prompt.IsAlive())
            prompt.Destroy();
        var done = new ClientScenarioTrigger { trigger_id = ConditionType.Type.TUTORIAL_COMPLETE };
        done.string_params.Add(id);
        RealtimeConnection.Send(done);
        if (wasHiding)
            Hide(-1);
    }
}
