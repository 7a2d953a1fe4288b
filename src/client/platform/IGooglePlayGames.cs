namespace Zorth.Client.Platform;

/// <summary>The phone's games service itself, which <see cref="ISocialGameService"/> hides from the game. It answers on the main thread.</summary>
public interface IGooglePlayGames
{
    /// <summary>Who is signed in; empty for nobody.</summary>
    string UserId { get; }

    /// <summary>With it, once, the login service makes sure that the player is who they say; empty if there is none.</summary>
    string ServerAuthCode { get; }

    /// <summary>Comes first. Each sign-in then brings a <see cref="ServerAuthCode"/> and a token of the identity.</summary>
    void Activate();

    /// <summary>Signs the player in without asking, if they let it happen before.</summary>
    void SignInSilently(Action<bool> callback);

    /// <summary>Asks the player, in a window of its own.</summary>
    void SignIn(Action<bool> callback);
    void SignOut();
    void ShowAchievements();
    void ShowLeaderboards();
    void ReportProgress(string achievementId, double percent, Action<bool> callback);
    void ReportScore(long score, string board, Action<bool> callback);
    void LoadAchievements(Action<IReadOnlyList<AchievementInfo>> callback);
}
