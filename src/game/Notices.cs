using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>An alert before anything begins, and the folder that it speaks of.</summary>
public readonly record struct Notice(string Alert, string Folder);

/// <summary>What a player must know before anything begins.</summary>
public static class Notices
{
    /// <summary>The alerts that this start needs, in their order.</summary>
    /// <param name="isSecond">The player's own captain is in another window, and they are asked whether they meant that.</param>
    /// <param name="accountFolder">Where the captain's files lie, if not with the settings.</param>
    public static List<Notice> Find(AccountLoadResult fate, bool isSecond, string? accountFolder = null)
    {
        var notices = new List<Notice>();
        if (isSecond)
            notices.Add(new("RunsAlreadyAlert", UserFolder.Path));
        if (AlertOf(fate) is { } alert)
            notices.Add(new(alert, accountFolder ?? UserFolder.Path));
        if (Preferences.AreLost)
            notices.Add(new("LostSettingsAlert", UserFolder.Path));
        // Who has read already that nothing is kept needn't read it again.
        if (!UserFolder.CanStore() && fate is not (AccountLoadResult.Inaccessible or AccountLoadResult.TooNew))
            notices.Add(new("FolderRefusesAlert", UserFolder.Path));
        return notices;
    }

    public static string? AlertOf(AccountLoadResult fate) => fate switch
    {
        AccountLoadResult.LastCopy => "LastCopyAlert",
        AccountLoadResult.Salvaged => "PiecesAlert",
        AccountLoadResult.Lost => "LostCaptainAlert",
        AccountLoadResult.Inaccessible => "RefusedCaptainAlert",
        AccountLoadResult.TooNew => "NewerCaptainAlert",
        _ => null,
    };

    /// <summary>Shows one after the other; whoever doesn't go on leaves the game, with all files as they were.</summary>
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

    /// <summary>Nothing is loaded yet; the start will take the texts anew.</summary>
    private static void LoadTexts() => Localization.Instance.Load("localization", name => new Assets().GetData(name, true, true), false);

    /// <summary>An exception has ended the game: who started it with a click sees no terminal.</summary>
    public static void TellOfCrash(string logFile)
    {
        var (title, text) = ("The game had to close", "What went wrong is written in {0}");
        try
        {
            LoadTexts();
            if (Localization.Instance.Has("MI_CRASHED"))
                (title, text) = (Localization.Instance.Get("MT_CRASHED"), Localization.Instance.Get("MI_CRASHED"));
        }
        catch (Exception e)
        {
            // They may be what is broken.
            Log.Warning($"The texts can't be read: {e.Message}");
        }
        try
        {
            MessageWindow.Show(title, text.Replace("{0}", logFile));
        }
        catch (Exception e)
        {
            Log.Warning($"No window can tell it: {e.Message}");
        }
    }
}
