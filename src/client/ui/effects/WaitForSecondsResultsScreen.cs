using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>Waits some seconds in an animation that the player can hurry: a larger <see cref="timeScale"/> shortens all such waits at once.</summary>
public sealed class WaitForSecondsResultsScreen(float seconds) : Wait
{
    public static float timeScale { get; set; } = 1;

    private readonly float m_startTime = GameTime.SinceSceneLoad;

    public override bool IsOver => (GameTime.SinceSceneLoad - m_startTime) * timeScale >= seconds;
}
