using Zorth.Engine;

namespace Zorth.Client.Accounts;

/// <summary>The local player's name, and the tag by which others find the player.</summary>
public static class PlayerName
{
    private sealed class State
    {
        public readonly ZorthEvent NameChanged = new();
        public string Name = "";
        public string? Tag, SuggestedName;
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

    /// <summary>A captain's name that the server proposed.</summary>
    public static string? SuggestedName
    {
        get => My.SuggestedName;
        set => My.SuggestedName = value;
    }

    /// <summary>A name for somebody who isn't asked: the server's proposal, else the machine's.</summary>
    public static string Guess() => string.IsNullOrEmpty(SuggestedName) ? Device.Model : SuggestedName;

    public static string Format(string name, string? guild) => string.IsNullOrEmpty(guild) ? name : $"{name} [{guild}]";
}
