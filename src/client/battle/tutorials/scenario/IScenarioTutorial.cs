using Zorth.Scenario;

namespace Zorth.Client.Battle.Tutorials;

/// <summary>A prompt of a scripted battle that asks the player to do something.</summary>
public interface IScenarioTutorial
{
    /// <summary>Raised when the player has done it.</summary>
    ZorthEvent Complete { get; }

    /// <summary>Whether the controls of the battle are hidden while the prompt is shown.</summary>
    bool HideCombatHUD { get; }

    /// <summary>Sets the prompt's parameters before it is shown. Throws if they are invalid.</summary>
    void Configure(ShowTutorial message);
}
