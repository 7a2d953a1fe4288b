/*
 * Stands in for a games service by answering at once, before the called method returns. Signing in
 * fails and the list of achievements is empty, but reports count as successful although nothing is
 * sent.
 */
using Zorth.Rules.Tables;

namespace Zorth.Client.Platform;

/// <summary>For platforms without a games service, such as a desktop.</summary>
public sealed class SocialGameServiceNullImpl : ISocialGameService
{
    public bool IsAuthenticated => false;

    public string? UserName => null;

    public void Authenticate(Action<bool> callback) => callback(false);

    public void Logout() { }

    public void ShowAchievementUI() { }

    public void ShowLeaderboardUI() { }

    public void ReportProgress(uint id, uint tier, ulong completedAmount, Action<bool>? callback)
    {
        // Succeeds only for a row with this id, this tier and status 0. Otherwise the callback is
        // never called, so callers can't rely on an answer.
        if (StaticData.Achievements.Any(row => row.ID == id && row.Tier == tier && row.Status == 0))
            callback?.Invoke(true);
    }

    public void ReportUnlocked(uint id, uint tier, Action<bool>? callback) => callback?.Invoke(true);

    public void LoadAchievements(Action<AchievementInfo[]> callback) => callback([]);

    public void ResetAchievements() { }

    public void ReportScore(long score, string board, Action<bool>? callback) => callback?.Invoke(true);
}
