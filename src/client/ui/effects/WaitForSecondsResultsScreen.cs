using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>A wait of the counting screens. A skip makes them all shorter at once.</summary>
public sealed class WaitForSecondsResultsScreen(float seconds) : Wait
{
    public static float timeScale { get; set; } = 1;

    private readonly float m_startTime = GameTime.SinceSceneLoad;

    public override bool IsOver => (GameTime.SinceSceneLoad - m_startTime) * timeScale >= seconds;
}
