using Zorth.Scenario;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>Something that a scripted battle asks of the player.</summary>
public interface IScenarioTutorial
{
    /// <summary>The player has done it.</summary>
    ZorthEvent Complete { get; }

    /// <summary>What steers and fires is out of the way meanwhile.</summary>
    bool HideCombatHUD { get; }

    /// <summary>Comes before the prompt is seen; throws if the numbers can't be used.</summary>
    void Configure(ShowTutorial message);
}
