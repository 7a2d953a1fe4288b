using System.Security.Cryptography;

namespace Zorth.Practice;

/// <summary>The session id and keys that the login service gives a client for one connection.</summary>
public sealed record SessionKeys(uint SessionId, byte[] ClientSecret, byte[] ServerSecret, int ProtocolVersion)
{
    public static SessionKeys Make(uint sessionId, int protocolVersion) =>
        new(sessionId, RandomNumberGenerator.GetBytes(32), RandomNumberGenerator.GetBytes(32), protocolVersion);
}
