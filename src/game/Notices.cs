using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Net;

namespace Zorth.Game;

/// <summary>An alert for the player before the game starts: the name of its template, and the folder that its text names.</summary>
public readonly record struct Notice(string Alert, string Folder);

/// <summary>Alerts before the game starts, such as damaged files of the player, and the message after a crash.</summary>
public static class Notices
{
    /// <summary>The alerts that this start of the game needs, in their order.</summary>
    /// <param name="ownResult">How reading the captain's files went, if the game has a server of its own.</param>
    /// <param name="settings">The settings of another server, which say how reading the captain's files went there.</param>
    /// <param name="isSecond">Another game runs already. If it has the player's own captain, they are asked whether they want a second one.</param>
    public static List<Notice> Find(AccountLoadResult? ownResult, ServerSettings? settings, bool isSecond)
    {
        var loadResult = ownResult ?? (Enum.TryParse<AccountLoadResult>(settings?.AccountLoadResult, out var parsed) ? parsed : AccountLoadResult.Whole);
        var notices = new List<Notice>();
        if (isSecond && ownResult != null)
            notices.Add(new("RunsAlreadyAlert", UserFolder.Path));
        if (AlertOf(loadResult) is { } alert)
            notices.Add(new(alert, settings?.AccountFolder ?? UserFolder.Path));
        if (Preferences.AreLost)
            notices.Add(new("LostSettingsAlert", UserFolder.Path));
        // The alerts for these two results say already that nothing is stored.
        if (!UserFolder.CanStore() && loadResult is not (AccountLoadResult.Inaccessible or AccountLoadResult.TooNew))
            notices.Add(new("FolderRefusesAlert", UserFolder.Path));
        return notices;
    }

    /// <summary>The name of the alert's template; null if there is nothing to tell.</summary>
    public static string? AlertOf(AccountLoadResult loadResult) => loadResult switch
    {
        AccountLoadResult.LastCopy => "LastCopyAlert",
        AccountLoadResult.Salvaged => "PiecesAlert",
        AccountLoadResult.Lost => "LostCaptainAlert",
        AccountLoadResult.Inaccessible => "RefusedCaptainAlert",
        AccountLoadResult.TooNew => "NewerCaptainAlert",
        _ => null,
    };

    /// <summary>Shows the alerts one after the other, then calls <paramref name="begin"/>. A player who refuses one quits the game, and all files stay as they were.</summary>
    public static void Show(List<Notice> notices, Action begin)
    {
        if (notices.Count == 0)
        {
            begin();
            return;
        }
        LoadTexts();
        var alert = Content.Load<SceneObject>(notices[0].Alert)!.Copy().Require<AlertBox>();
        alert.Arguments = [notices[0].Folder];
        void GoOn() => Show(notices[1..], begin);
        alert.ShowAlert(GoOn, GameLoop.Quit, GoOn);
    }

    /// <summary>Loads the texts for the alerts. The game loads them again when it starts.</summary>
    private static void LoadTexts() => Localization.Instance.Load("localization", name => new Assets().GetData(name, true, true), false);

    /// <summary>Shows a window that says that an exception ended the game, and where the log is: players who started it with a click see no terminal.</summary>
    public static void TellOfCrash(string logFile)
    {
        var (title, text) = TextsOf("CRASHED", "The game had to close", "What went wrong is written in {0}");
        ShowWindow(title, text.Replace("{0}", logFile));
    }

    /// <summary>Says that the system can't draw the game, and why.</summary>
    /// <param name="hasPlayer">Whether somebody is there who could close a window.</param>
    public static void TellOfMissingOpenGL(string reason, bool hasPlayer)
    {
        var (title, text) = TextsOf("NO_OPENGL", "The game can't draw here", "It needs OpenGL 3.3. The system says: {0}");
        MessageWindow.ShowUndrawn(title, text.Replace("{0}", reason), hasPlayer);
    }

    /// <summary>Says that the program lies without its content. All texts lie there too, so this one speaks English.</summary>
    /// <param name="hasPlayer">Whether somebody is there who could close a window.</param>
    public static void TellOfMissingContent(bool hasPlayer)
    {
        var (title, text) = ("The game is not complete", $"The folder {Content.Root} is missing. Copy or unpack the game with all its folders, then start it from there.");
        Log.Error($"{title}: {text}");
        if (hasPlayer)
            ShowWindow(title, text);
    }

    /// <summary>The texts "MT_…" and "MI_…" in the player's language; the given ones if they can't be read.</summary>
    private static (string Title, string Text) TextsOf(string id, string title, string text)
    {
        try
        {
            LoadTexts();
            if (Localization.Instance.Has("MI_" + id))
                return (Localization.Instance.Get("MT_" + id), Localization.Instance.Get("MI_" + id));
        }
        catch (Exception e)
        {
            // The texts themselves may have caused the crash.
            Log.Warning($"The texts can't be read: {e.Message}");
        }
        return (title, text);
    }

    private static void ShowWindow(string title, string text)
    {
        try
        {
            MessageWindow.Show(title, text);
        }
        catch (Exception e)
        {
            Log.Warning($"No window can tell it: {e.Message}");
        }
    }
}
