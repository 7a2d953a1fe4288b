namespace Zorth.Practice;

/// <summary>The custom battle that the player hosted last; part of the account.</summary>
[Formerly("OwnLobby")]
public sealed class LobbyState
{
    /// <summary>The lobby as a serialized message, to open it again; null if there is none.</summary>
    [Formerly("Room")]
    public byte[]? Lobby;

    /// <summary>When the player left the game.</summary>
    public DateTimeOffset LeftAt;
}
