/*
 * Adapts Google Play Games to the interface that SocialController calls. Authenticate tries a
 * silent sign-in, then one with a window if that fails; both ways end in Finish, which stores the
 * result, links the account and tells the caller. The reports of achievements first look up the
 * table row that holds the service's own id, so that an achievement without one is not sent.
 */
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Social.Friendships;

/// <summary>Signs the player in to Google Play Games, links the account to it, and reports achievements there.</summary>
public sealed class SocialGameServiceAndroidImpl : ISocialGameService
{
    /// <summary>The key of the preference that stores whether the last sign-in succeeded.</summary>
    public const string KeyShouldAuthOnStart = "GPGS.ShouldAuthOnStart";

    private readonly IGooglePlayGames m_games;

    public SocialGameServiceAndroidImpl(IGooglePlayGames games)
    {
        m_games = games;
        m_games.Activate();
    }

    public bool IsAuthenticated { get; private set; }

    public string? UserName => IsAuthenticated ? m_games.UserName : null;

    public void Authenticate(Action<bool> callback) => m_games.SignInSilently(isSilent =>
    {
        if (isSilent)
        {
            Log.Info("SocialGameServiceAndroidImpl: Authenticate: silentSuccess");
            Finish(true, callback);
            return;
        }
        // The game is paused while the service's own window is open.
        RealtimeConnection.Instance?.DisableThreadPausingUntilNextResume();
        Log.Info("SocialGameServiceAndroidImpl: Authenticate: !silentSuccess");
        m_games.SignIn(success =>
        {
            Log.Info($"SocialGameServiceAndroidImpl: authenticate again: success: {success}");
            Finish(success, callback);
        });
    });

    private void Finish(bool success, Action<bool> callback)
    {
        ZorthPrefs.SetBool(KeyShouldAuthOnStart, success);
        // Must be set before the callback runs: SocialController reads UserName there, which is
        // null as long as this is false.
        IsAuthenticated = success;
        if (success)
            LinkAccount();
        callback(success);
    }

    private void LinkAccount()
    {
        // Linking needs both values. If either is empty, only a warning is logged and the sign-in
        // still counts as successful.
        var (user, code) = (m_games.UserId, m_games.ServerAuthCode);
        if (user.Length == 0 || code.Length == 0)
            Log.Warning("GPGS: GetServerAuthCode failed!");
        else
            Bootstrap.SetGPGIdentity(user, code);
    }

    public void Logout()
    {
        Log.Info("SocialGameServiceAndroidImpl: Logout");
        m_games.SignOut();
        // From here on UserName is null as well, since it depends on this flag.
        IsAuthenticated = false;
    }

    public void ShowAchievementUI() => m_games.ShowAchievements();

    public void ShowLeaderboardUI() => m_games.ShowLeaderboards();

    public void ReportProgress(uint id, uint tier, ulong completedAmount, Action<bool>? callback)
    {
        // The service gets a percentage of the tier's requirement: 10 of 40 gives 25, while 60 of
        // 40 would give 150 and is capped at 100. The factor 100.0 makes this a floating-point
        // division, which keeps the fraction. If no row is found, nothing is sent and the callback
        // isn't called.
        if (FindRow(id, tier) is { } row)
            m_games.ReportProgress(row.GooglePlayID!, Math.Min(completedAmount * 100.0 / row.Requirement, 100), success => callback?.Invoke(success));
    }

    public void ReportUnlocked(uint id, uint tier, Action<bool>? callback)
    {
        if (FindRow(id, tier) is { } row)
            m_games.ReportProgress(row.GooglePlayID!, 100, success => callback?.Invoke(success));
    }

    /// <summary>The row of an achievement's tier; null if it is disabled or unknown to the service.</summary>
    private static AchievementRow? FindRow(uint id, uint tier) => StaticData.Achievements.FirstOrDefault(row =>
        row.ID == id && row.Tier == tier && row.Status == AchievementRow.AchievementStatus.ENABLED && !string.IsNullOrEmpty(row.GooglePlayID));

    public void ReportScore(long score, string board, Action<bool>? callback) => m_games.ReportScore(score, board, success =>
    {
        Log.Info($"[SocialGameServiceAndroidImpl.ReportScore] success={success} board={board} score {score}");
        callback?.Invoke(success);
    });

    public void LoadAchievements(Action<AchievementInfo[]> callback) => m_games.LoadAchievements(achievements => callback([.. achievements]));

    public void ResetAchievements() { }
}
