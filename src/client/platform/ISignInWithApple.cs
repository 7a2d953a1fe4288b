namespace Zorth.Client.Platform;

/// <summary>Signs the player in with the Apple account of their phone. Callbacks come on the main thread.</summary>
public interface ISignInWithApple
{
    /// <param name="done">Called with an error or null, the player's id there, and a token that proves it.</param>
    void LogIn(Action<string?, string, string?> done);
}
