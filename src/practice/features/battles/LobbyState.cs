using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;
using State = Zorth.Proto.LobbyMember.State;

namespace Zorth.Practice;

/// <summary>The custom battle that the player hosted last; part of the account.</summary>
[Formerly("OwnLobby")]
public sealed class LobbyState
{
    /// <summary>As a message.</summary>
    public byte[]? Room;
    public DateTimeOffset LeftAt;
}
