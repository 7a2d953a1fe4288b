/*
 * Checks the stream cipher against known key streams, then the login cipher built for message
 * bodies, and last a CRC value. Each cipher test sets key and nonce before the first Process call,
 * and the nonce again wherever a stream has to start over. The login test works through Encrypt
 * and Decrypt alone and shows what comes back for a wrong key or a body that is too short.
 */
using System.Text;
using Zorth.Rules.Net;

namespace Zorth.Client.Tests;

public class CipherTests
{
    // Published vectors of the form with a 64-bit nonce: an all-zero key and nonce.
    [Theory]
    [InlineData(8, 32, "3e00ef2f895f40d67f5bb8e81f09a5a12c840ec3ce9a7f3b181be188ef711a1e984ce172b9216f419f445367456d5619314a42a3da86b001387bfdb80e0cfe42")]
    [InlineData(20, 32, "76b8e0ada0f13d90405d6ae55386bd28bdd219b8a08ded1aa836efcc8b770dc7da41597c5157488d7724e03fb8d84a376a43b8f41518a11cc387b669b2ee6586")]
    [InlineData(8, 16, "e28a5fa4a67f8c5defed3e6fb7303486aa8427d31419a729572d777953491120b64ab8e72b8deb85cd6aea7cb6089a101824beeb08814a428aab1fa2c816081b")]
    public void KeyStreamIsThePublishedOne(int rounds, int keyLength, string expected)
    {
        var cipher = new ChaCha(rounds);
        cipher.SetKey(new byte[keyLength]);
        cipher.SetNonce(0);
        // The buffer is all zero, so what Process leaves in it is the bare key stream.
        var stream = new byte[64];
        // In uneven pieces, so that the stream goes on across calls.
        cipher.Process(stream.AsSpan(0, 7));
        // Goes on at byte 7 of the stream: a call that started a new block here would give other
        // bytes.
        cipher.Process(stream.AsSpan(7));
        Assert.Equal(expected, Convert.ToHexStringLower(stream));
    }

    [Fact]
    public void LongDataIsTheSameInOnePieceAndInMany()
    {
        var one = new byte[1500];
        var many = new byte[1500];
        var cipher = new ChaCha(8);
        cipher.SetKey(Enumerable.Range(0, 32).Select(i => (byte)i).ToArray());
        cipher.SetNonce(0x0102030405060708);
        cipher.Process(one);
        // Setting the nonce again takes the stream back to its start; without it the second pass
        // would go on after byte 1500. Pieces of 100 bytes end inside a 64-byte block.
        cipher.SetNonce(0x0102030405060708);
        for (var i = 0; i < many.Length; i += 100)
            cipher.Process(many.AsSpan(i, 100));
        Assert.Equal(one, many);
    }

    [Fact]
    public void LoginBodiesOpenOnlyWithTheirKey()
    {
        var key = Enumerable.Repeat((byte)7, 32).ToArray();
        var message = Encoding.UTF8.GetBytes("who is it?");
        var body = LoginCipher.Encrypt(message, key);
        // Ten bytes of text become 18: each body carries 8 bytes beside the message, and two
        // bodies of the same message differ.
        Assert.Equal(message.Length + 8, body.Length);
        Assert.NotEqual(body, LoginCipher.Encrypt(message, key));
        Assert.Equal(message, LoginCipher.Decrypt(body, key));
        // A wrong key isn't reported: Decrypt returns other bytes, without an exception.
        Assert.NotEqual(message, LoginCipher.Decrypt(body, new byte[32]));
        // With 7 bytes the extra part is cut short, with 8 no message follows it; both give an
        // empty result.
        Assert.Empty(LoginCipher.Decrypt(body.AsSpan(0, 7), key));
        Assert.Empty(LoginCipher.Decrypt(body.AsSpan(0, 8), key));
    }

    [Fact]
    public void TheOldProtocolsCheckValueIsTheCommonCrc() => Assert.Equal(0x352441C2u, System.IO.Hashing.Crc32.HashToUInt32("abc"u8));
}
