/*
 * Answers whether a name would be accepted and carries out the change. Both requests go through
 * Judge, so the check beforehand and the change itself follow the same rules. Judge looks at the
 * form of the name alone, and Rename adds the payment.
 */
using Zorth.Data;
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>The player's name: whether it is free, and its change.</summary>
public sealed class Naming : Feature
{
    private const int ShortestName = 3;
    private const int LongestName = 16;

    protected internal override void Start()
    {
        On<CheckUserNameAvailability>(message =>
        {
            var answer = new UserNameAvailability { is_available = Judge(message.user_name, out var error) };
            if (!answer.is_available)
                answer.error = error;
            Send(answer);
        });
        On<SetName>(Rename);
    }

    /// <summary>
    /// The error is filled in even for a good name and counts only when the result is false. Length
    /// is taken after trimming, control characters before it: "Ann" with a line break at its end
    /// has three letters but is refused as BANNED_CHARACTER. Null has length 0 and never reaches
    /// the character test.
    /// </summary>
    private static bool Judge(string? name, out NameError.Error error)
    {
        var length = (name ?? "").Trim().Length;
        error = length < ShortestName ? NameError.Error.TOO_SHORT
            : length > LongestName ? NameError.Error.TOO_LONG
            : NameError.Error.BANNED_CHARACTER;
        return length is >= ShortestName and <= LongestName && !name!.Any(char.IsControl);
    }

    private void Rename(SetName message)
    {
        if (!Judge(message.name, out var error))
        {
            Send(new SetNameResult { success = false, error = error });
            return;
        }
        var me = Account.Get<Profile>();
        var wallet = Get<Wallet>();
        // The first name costs nothing, later ones a name-change token.
        if (me.IsNamed && wallet[ResourceType.Type.SC_NAME_CHANGE] > 0)
            wallet.Add(ResourceType.Type.SC_NAME_CHANGE, -1);
        else if (me.IsNamed && !wallet.Pay(ResourceType.Type.HC, Price))
        {
            Send(new SetNameResult { success = false, error = NameError.Error.NOT_ENOUGH_MONEY });
            return;
        }
        // Reached only once the change is paid for or free, so a failed payment leaves the old
        // name.
        me.Name = message.name.Trim();
        me.IsNamed = true;
        wallet.SendBalances();
        Send(new SetNameResult { success = true });
    }

    /// <summary>Hard currency for a change without a token.</summary>
    private const int Price = 500;
}
