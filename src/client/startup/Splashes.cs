using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Makes the start-up object while the maker's logo plays, then hands over to the loading screen. A tap skips the logo.</summary>
public sealed class Splashes : Behaviour
{
    /// <summary>The logo plays; no map is loaded meanwhile.</summary>
    public static bool Animating { get; private set; }

    private bool m_handingOver;

    protected override void OnStart()
    {
        MapWorld.PaintAhead();
        StartRoutine(Create());
    }

    private static IEnumerator Create()
    {
        Animating = true;
        var load = Task.Run(() => Content.Load<SceneObject>("Bootstrap"));
        while (!SideWork.IsOver(load))
            yield return null;
        var template = load.Result ?? throw new InvalidOperationException("There is no template \"Bootstrap\"");
        template.Copy(name: template.Name);
    }

    public void GoToTitleSplash()
    {
        if (m_handingOver)
            return;
        m_handingOver = true;
        StartRoutine(CoGoToTitleSplash());
    }

    public void OnClick() => GoToTitleSplash();

    protected override void OnUpdate()
    {
        if (Input.UseKey(Key.Escape) || Input.UseKey(Key.Space) || Input.UseKey(Key.Enter))
            OnClick();
    }

    private static IEnumerator CoGoToTitleSplash()
    {
        while (!Bootstrap.Instance.IsAlive())
            yield return null;
        // A new start ends the last one's loading screen, which goes only with this frame.
        yield return null;
        // Not a frame sooner: a map that may come opens the loading screen too, and would be lost to the second opening.
        Animating = false;
        if (!LoadingScreen.Instance.IsAlive())
            LoadingScreen.Show(true, null, true);
    }

    protected override void OnDestroy() => Animating = false;
}
