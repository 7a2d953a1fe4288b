namespace Zorth.Practice;

/// <summary>The custom battle that the player hosted last; part of the account.</summary>
[Formerly("OwnLobby")]
public sealed class LobbyState
{
    /// <summary>The lobby as a message, from which it is opened again.</summary>
    [Formerly("Room")]
    public byte[]? Lobby;
    public DateTimeOffset LeftAt;
}
