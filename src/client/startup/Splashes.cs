using System.Collections;
using Zorth.Engine;

namespace Zorth.Client.Startup;

/// <summary>Shows the maker's logo while the start-up object is created, then the loading screen. A click skips the logo.</summary>
public sealed class Splashes : Behaviour
{
    /// <summary>Whether the logo is shown. Meanwhile no map is loaded.</summary>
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
        // The last start's loading screen is destroyed only at the end of this frame.
        yield return null;
        // Not a frame sooner: a map load that begins at this moment opens the loading screen too, and opening it twice would lose the map.
        Animating = false;
        if (!LoadingScreen.Instance.IsAlive())
            LoadingScreen.Show(true, null, true);
    }

    protected override void OnDestroy() => Animating = false;
}
