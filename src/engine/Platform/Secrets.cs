using System.Security.Cryptography;
using System.Text;

namespace Zorth.Engine;

/// <summary>Encrypts single values with a random key that belongs to this installation.</summary>
internal static class Secrets
{
    private const string Mark = "sealed:";
    private const string KeyFile = "preferences.key";
    private const int KeyLength = 32, NonceLength = 12, TagLength = 16;

    private static readonly byte[] s_memoryKey = RandomNumberGenerator.GetBytes(KeyLength);

    /// <summary>A new key that hasn't been written to its file yet.</summary>
    private static (string Path, byte[] Key)? s_fresh;

    private static byte[] Key(string? folder)
    {
        if (folder == null)
            return s_memoryKey;
        var path = Path.Combine(folder, KeyFile);
        try
        {
            if (File.Exists(path) && File.ReadAllBytes(path) is { Length: KeyLength } known)
                return known;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The key to the secrets can't be read, and they are asked for anew: {e.Message}");
        }
        if (s_fresh is { } fresh && fresh.Path == path)
            return fresh.Key;
        s_fresh = (path, RandomNumberGenerator.GetBytes(KeyLength));
        return s_fresh.Value.Key;
    }

    /// <summary>Writes a new key to its file. Call it before writing encrypted values, which can't be read without the key.</summary>
    internal static void KeepKey(string folder)
    {
        if (s_fresh is not { } fresh || fresh.Path != Path.Combine(folder, KeyFile))
            return;
        AtomicFile.Write(fresh.Path, fresh.Key);
        s_fresh = null;
    }

    public static string Seal(string value, string? folder)
    {
        var plain = Encoding.UTF8.GetBytes(value);
        var box = new byte[NonceLength + TagLength + plain.Length];
        RandomNumberGenerator.Fill(box.AsSpan(0, NonceLength));
        using var cipher = new AesGcm(Key(folder), TagLength);
        cipher.Encrypt(box.AsSpan(0, NonceLength), plain, box.AsSpan(NonceLength + TagLength), box.AsSpan(NonceLength, TagLength));
        return Mark + Convert.ToBase64String(box);
    }

    /// <summary>Decrypts a value; null if it was changed or encrypted with another key. A value that isn't encrypted, as older games stored it, is returned as it is.</summary>
    public static string? Open(string stored, string? folder)
    {
        if (!stored.StartsWith(Mark, StringComparison.Ordinal))
            return stored;
        try
        {
            var box = Convert.FromBase64String(stored[Mark.Length..]);
            if (box.Length < NonceLength + TagLength)
                return null;
            var plain = new byte[box.Length - NonceLength - TagLength];
            using var cipher = new AesGcm(Key(folder), TagLength);
            cipher.Decrypt(box.AsSpan(0, NonceLength), box.AsSpan(NonceLength + TagLength), box.AsSpan(NonceLength, TagLength), plain);
            return Encoding.UTF8.GetString(plain);
        }
        catch (Exception e) when (e is CryptographicException or FormatException)
        {
            return null;
        }
    }
}
