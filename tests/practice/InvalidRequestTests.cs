using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Practice.Tests;

/// <summary>Nothing that comes in is taken on trust.</summary>
public sealed class InvalidRequestTests
{
    /// <summary>What a message leaves out is missing on its way through every feature.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AnEmptyRequestIsRefusedWithoutAnError(bool isAtSea)
    {
        using var player = new Player(forDevelopers: true).InHarbour();
        player.Session.Account.Get<ProfileState>().Xp = 5000;
        if (isAtSea)
        {
            player.Ask<LoadMap>(new JoinMatchmaking());
            player.Send(new MapReady());
            player.Run(2);
        }
        var (errors, now) = (new List<string>(), "");
        void Hear(LogLevel level, string text)
        {
            if (level == LogLevel.Error)
                errors.Add($"{now}: {text}");
        }
        Log.Written += Hear;
        try
        {
            foreach (var (opcode, type) in Opcodes.All.OrderBy(entry => entry.Type.Name))
            {
                // Acknowledgements have no place in the sequence, and who says good-bye asks for nothing more.
                if (type == typeof(Ack) || type == typeof(SequenceUpdate) || type == typeof(Quit))
                    continue;
                now = type.Name;
                player.Connection.RTC.RawSend((ushort)opcode, [], Channel.Semantic.Control);
                player.Run(0.05);
            }
        }
        finally
        {
            Log.Written -= Hear;
        }
        Assert.Empty(errors);
        Assert.Equal(0, player.Connection.RTC.Unconfirmed);
    }
}
