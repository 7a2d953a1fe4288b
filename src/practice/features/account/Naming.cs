using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Prices;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Checks the names that the player wants, and changes the player's name.</summary>
[HubOrder(HubStep.Naming)]
public sealed class Naming : Feature
{
    protected internal override void Start()
    {
        On<CheckUserNameAvailability>(message =>
        {
            var answer = new UserNameAvailability { is_available = IsNameAllowed(message.user_name, out var error) };
            if (!answer.is_available)
                answer.error = error;
            Send(answer);
        });
        On<SetName>(Rename);
    }

    /// <summary>Has the client ask a new player for a name, in a dialog that covers all others.</summary>
    protected internal override void EnterHub()
    {
        if (!Account.Get<ProfileState>().IsNamed)
            Send(new ForceNameChange());
    }

    /// <summary>Sends a name that nobody has yet; the client proposes it when it asks a new player for one.</summary>
    internal void SuggestName()
    {
        if (Enumerable.Range(0, 20).Select(_ => CaptainNames.GenerateFullName(Session.Random)).FirstOrDefault(name => IsNameAllowed(name, out _)) is { } suggestion)
            Send(new UserNameSuggestion { name = suggestion });
    }

    private bool IsNameAllowed(string? name, out NameError.Error error)
    {
        name = NameChange.RemoveExtraSpaces(name ?? "");
        error = name.Length < StaticData.GetConfigInt("PLAYER_NAME_MINLEN") ? NameError.Error.TOO_SHORT
            : name.Length > StaticData.GetConfigInt("PLAYER_NAME_MAXLEN") ? NameError.Error.TOO_LONG
            : !name.All(NameCharactersRow.IsAllowed) ? NameError.Error.BANNED_CHARACTER
            : World.Captains.Any(captain => NameChange.IsSame(captain.Name, name)) ? NameError.Error.TAKEN
            : default;
        return error == default;
    }

    /// <summary>
    /// Changes the player's name, and takes the price. The message may also contain the player's real identity, which the authorities of one market
    /// require: that is neither read, stored nor logged here.
    /// </summary>
    private void Rename(SetName message)
    {
        if (!IsNameAllowed(message.name, out var error))
        {
            // The client has counted the price already.
            Get<Wallet>().SendBalances();
            Send(new SetNameResult { success = false, error = error });
            return;
        }
        var me = Account.Get<ProfileState>();
        var wallet = Get<Wallet>();
        // The first name is free, and so is another way to write the same one. Others cost a token, or pearls if there is none.
        var isFree = !me.IsNamed || NameChange.IsSame(me.Name, message.name);
        if (!isFree && wallet[ResourceType.Type.SC_NAME_CHANGE] > 0)
            wallet.Add(ResourceType.Type.SC_NAME_CHANGE, -1);
        else if (!isFree && !wallet.Pay(ResourceType.Type.HC, NameChange.Price))
        {
            Send(new SetNameResult { success = false, error = NameError.Error.NOT_ENOUGH_MONEY });
            return;
        }
        me.Name = NameChange.RemoveExtraSpaces(message.name);
        me.IsNamed = true;
        wallet.SendBalances();
        Send(new SetNameResult { success = true });
        // Other features show the player's name too, such as the guild's list of members.
        Session.RefreshSoon();
    }
}
