using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Practice;

namespace Zorth.Game;

/// <summary>What a player must know before anything begins.</summary>
public static class Notices
{
    /// <summary>The alerts that this start needs, in their order.</summary>
    /// <param name="isSecond">The player's own captain is in another window, and they are asked whether they meant that.</param>
    public static List<string> Find(AccountFate fate, bool isSecond)
    {
        var alerts = new List<string>();
        if (isSecond)
            alerts.Add("RunsAlreadyAlert");
        if (AlertOf(fate) is { } alert)
            alerts.Add(alert);
        // Who has read already that nothing is kept needn't read it again.
        if (!Preferences.CanStore() && fate is not (AccountFate.Refused or AccountFate.TooNew))
            alerts.Add("FolderRefusesAlert");
        return alerts;
    }

    public static string? AlertOf(AccountFate fate) => fate switch
    {
        AccountFate.LastCopy => "LastCopyAlert",
        AccountFate.Pieces => "PiecesAlert",
        AccountFate.Lost => "LostCaptainAlert",
        AccountFate.Refused => "RefusedCaptainAlert",
        AccountFate.TooNew => "NewerCaptainAlert",
        _ => null,
    };

    /// <summary>Shows one after the other; whoever doesn't go on leaves the game, with all files as they were.</summary>
    public static void Show(List<string> alerts, string folder, Action begin)
    {
        if (alerts.Count == 0)
        {
            begin();
            return;
        }
        // Nothing is loaded yet; the start will take the texts anew.
        Localization.Instance.Load("localization", name => new Assets().GetData(name, true, true), false);
        var alert = Content.Load<SceneObject>(alerts[0])!.Copy().Require<AlertBox>();
        alert.Arguments = [folder];
        void GoOn() => Show(alerts[1..], folder, begin);
        alert.ShowAlert(GoOn, GameLoop.Quit, GoOn);
    }
}
