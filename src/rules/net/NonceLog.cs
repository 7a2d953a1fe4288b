namespace Zorth.Rules.Net;

/// <summary>Lets tests check that no nonce is used twice with the same key.</summary>
internal static class NonceLog
{
    /// <summary>Called with the key's number and the nonce for every datagram sent; null outside tests.</summary>
    public static Action<int, ulong>? Used;
}
