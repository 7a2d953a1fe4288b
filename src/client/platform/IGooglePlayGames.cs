namespace Zorth.Client.Platform;

/// <summary>The interface of Google Play Games. The rest of the game uses it through <see cref="ISocialGameService"/>. Callbacks come on the main thread.</summary>
public interface IGooglePlayGames
{
    /// <summary>The id of the player who is signed in; empty for none.</summary>
    string UserId { get; }

    /// <summary>The name of the player who is signed in; empty for none.</summary>
    string UserName { get; }

    /// <summary>A code with which the login service can check once who the player is; empty if there is none.</summary>
    string ServerAuthCode { get; }

    /// <summary>Must be called first. Each sign-in then sets a <see cref="ServerAuthCode"/>.</summary>
    void Activate();

    /// <summary>Signs the player in without a question, if they have agreed before.</summary>
    void SignInSilently(Action<bool> callback);

    /// <summary>Signs the player in, and asks for that in a window of its own.</summary>
    void SignIn(Action<bool> callback);
    void SignOut();
    void ShowAchievements();
    void ShowLeaderboards();
    void ReportProgress(string achievementId, double percent, Action<bool> callback);
    void ReportScore(long score, string board, Action<bool> callback);
    void LoadAchievements(Action<IReadOnlyList<AchievementInfo>> callback);
}
