/*
 * Keeps a list of server buttons up to date until the developer picks one, then hands control back
 * through a callback. Open stores the callback before it activates the copy, and OnStart begins
 * the endless KeepListing routine, which refreshes the EnvLister and redraws the buttons. A click
 * runs Select, which starts the game only if the lister accepts the name; StayHere starts it
 * without touching the chosen environment.
 */
using System.Collections;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.DevTools;

/// <summary>Lets a developer choose the server before the game logs in.</summary>
public sealed class EnvSelection : Behaviour
{
    private const float RefreshSeconds = 5;

    [Bound] private SceneObject m_list = null!;
    [Bound] private DebugButton m_buttonPrefab = null!;
    [Bound] private Label m_status = null!;
    [Bound] private Toggle m_serverLocalizationToggle = null!;
    [Bound] private Toggle m_forceNewAccountToggle = null!;
    private readonly EnvLister m_envs = new();
    private Action m_onChosen = () => { };

    /// <param name="chosen">Called once the developer has chosen.</param>
    public static void Open(Action chosen)
    {
        var made = Content.Load<SceneObject>("devtools/EnvSelection")!.CopyDetached("EnvSelection");
        made.Require<EnvSelection>().m_onChosen = chosen;
        made.Active = true;
        Scenes.Add(made);
    }

    protected override void OnStart() => StartRoutine(KeepListing());

    private IEnumerator KeepListing()
    {
        m_serverLocalizationToggle.Value = m_forceNewAccountToggle.Value = false;
        while (true)
        {
            // Waits for the whole refresh, so that List sees the finished result. The pause is
            // counted from its end, not from its start.
            yield return StartRoutine(m_envs.Refresh());
            List();
            yield return Wait.Seconds(RefreshSeconds);
        }
    }

    private void List()
    {
        var found = m_envs.SortedEnvironments;
        // Goes backwards so that removing a child can't shift those still to be checked. With five
        // buttons and three environments, those at 4 and 3 go.
        for (var i = m_list.Children.Count - 1; i >= found.Length; i--)
            m_list.Children[i].Destroy();
        for (var i = 0; i < found.Length; i++)
        {
            // Existing buttons are kept, so that one that is just being pressed doesn't vanish.
            var name = found[i].Key;
            var button = i < m_list.Children.Count ? m_list.Children[i] : m_buttonPrefab.Object.Copy(m_list, name);
            button.Active = true;
            // Prepared again on each pass, because the button at this place may now stand for
            // another environment.
            button.Require<DebugButton>().Prepare(name, _ =>
            {
                Select(name);
                return true;
            }, true);
        }
        m_status.Object.Active = m_envs.Environments.Count == 0;
        m_status.Text = m_envs.State == EnvLister.Status.ERROR ? "Fetching online enviroments failed!" : "No environments online... :(";
    }

    public void LocalizationToggle(bool useServer) => ServerEnvironment.UseServerLocalization = useServer;

    public void Select(string ID)
    {
        try
        {
            if (m_envs.Use(ID))
            {
                StartGame();
                return;
            }
            m_status.Text = $"{ID} has no address that can be trusted";
        }
        catch (FormatException e)
        {
            // An address that can't be parsed ends up as text on the screen, and the list stays
            // usable.
            m_status.Text = e.Message;
        }
        m_status.Object.Active = true;
    }

    /// <summary>Chooses the practice server inside this process.</summary>
    public void StayHere() => StartGame();

    private void StartGame()
    {
        // The toggle is read before its object is destroyed, and the callback comes last.
        Bootstrap.ForceNewAccount = m_forceNewAccountToggle.Value;
        Object.Destroy();
        m_onChosen();
    }
}
