namespace Zorth.Client.Platform;

/// <summary>The platform's games service, which has achievements and leaderboards in addition to the game's own.</summary>
public interface ISocialGameService
{
    bool IsAuthenticated { get; }

    /// <summary>The name that the player has there; null for nobody who is signed in.</summary>
    string? UserName { get; }
    void Authenticate(Action<bool> callback);
    void Logout();
    void ShowAchievementUI();
    void ShowLeaderboardUI();
    void ReportProgress(uint id, uint tier, ulong completedAmount, Action<bool>? callback);
    void ReportUnlocked(uint id, uint tier, Action<bool>? callback);
    void LoadAchievements(Action<AchievementInfo[]> callback);
    void ResetAchievements();
    void ReportScore(long score, string board, Action<bool>? callback);
}
