using Zorth.Engine;

namespace Zorth.Client.Accounts;

/// <summary>The local player's name, and the tag by which others find the player.</summary>
public static class PlayerName
{
    private sealed class State
    {
        public readonly ZorthEvent NameChanged = new();
        public string Name = "";
        public string? Tag, SuggestedName, GamesServiceName;
    }

    private static State My => Account.Current.Get<State>();

    public static ZorthEvent NameChanged => My.NameChanged;

    public static string Name
    {
        get => My.Name;
        set
        {
            My.Name = value;
            My.NameChanged.Invoke();
        }
    }

    public static string? Tag
    {
        get => My.Tag;
        set => My.Tag = value;
    }

    /// <summary>A name that the server proposes for a new player.</summary>
    public static string? SuggestedName
    {
        get => My.SuggestedName;
        set => My.SuggestedName = value;
    }

    /// <summary>The player's name in the platform's games service; null for nobody who is signed in there.</summary>
    public static string? GamesServiceName
    {
        get => My.GamesServiceName;
        set => My.GamesServiceName = value;
    }

    /// <summary>A name for a player who hasn't chosen one: that of the games service, or else the server's proposal or the computer's model.</summary>
    public static string Guess() => new[] { GamesServiceName, SuggestedName }.FirstOrDefault(name => !string.IsNullOrEmpty(name)) ?? Device.Model;

    /// <summary>A name followed by the guild's tag, if there is one.</summary>
    public static string Format(string name, string? guild) => string.IsNullOrEmpty(guild) ? name : $"{name} [{guild}]";
}
