namespace Zorth.Client.Platform;

/// <summary>What a phone's system knows of the player: who they are there, and a token that proves it. It answers on the main thread.</summary>
public interface ISignInWithApple
{
    /// <param name="done">Takes what went wrong or null, who the player is there, and the proof of it.</param>
    void LogIn(Action<string?, string, string?> done);
}
