namespace Zorth.Rules.Net;

/// <summary>Test builds watch here that no nonce serves twice under one key.</summary>
internal static class NonceLog
{
    /// <summary>Called with the key's number and the nonce for every datagram sent; null outside tests.</summary>
    public static Action<int, ulong>? Used;
}
