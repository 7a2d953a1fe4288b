using System.Security.Cryptography;

namespace Zorth.Rules.Net;

/// <summary>Encrypts and decrypts the bodies of requests to the login service: a nonce of 8 bytes, then the message, encrypted by ChaCha with 20 rounds.</summary>
public static class LoginCipher
{
    public const int NonceBytes = 8;
    public const int KeyBytes = 32;

    public static byte[] Encrypt(ReadOnlySpan<byte> message, ReadOnlySpan<byte> key)
    {
        var body = new byte[message.Length + NonceBytes];
        RandomNumberGenerator.Fill(body.AsSpan(0, NonceBytes));
        message.CopyTo(body.AsSpan(NonceBytes));
        Apply(body, key, body.AsSpan(NonceBytes));
        return body;
    }

    /// <summary>Returns the message; an empty one if the body is too short.</summary>
    public static byte[] Decrypt(ReadOnlySpan<byte> body, ReadOnlySpan<byte> key)
    {
        if (body.Length < NonceBytes)
            return [];
        var message = body[NonceBytes..].ToArray();
        Apply(body, key, message);
        return message;
    }

    private static void Apply(ReadOnlySpan<byte> body, ReadOnlySpan<byte> key, Span<byte> data)
    {
        var cipher = new ChaCha(20);
        cipher.SetKey(key);
        cipher.SetNonce(System.Buffers.Binary.BinaryPrimitives.ReadUInt64LittleEndian(body));
        cipher.Process(data);
    }
}
