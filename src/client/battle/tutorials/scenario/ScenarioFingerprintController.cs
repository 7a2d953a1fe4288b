using Zorth.Engine;
using Zorth.Scenario;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>A prompt that asks the player to press and hold certain places on the screen.</summary>
public sealed class ScenarioFingerprintController : Behaviour, IScenarioTutorial
{
    [Bound] private List<ScenarioFingerprint> m_fingerprints = [];

    public ZorthEvent Complete { get; } = new();

    public bool HideCombatHUD => true;

    public void Configure(ShowTutorial message) { }

    protected override void OnCreate()
    {
        var counter = new Box<int>();
        foreach (var print in m_fingerprints)
        {
            print.SetCounter(counter);
            print.Complete.AddListener(Complete.Invoke);
        }
    }
}
