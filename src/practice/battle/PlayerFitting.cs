using Zorth.Tables;

namespace Zorth.Practice;

/// <summary>The ship that the player takes into battle.</summary>
public static class PlayerFitting
{
    /// <summary>What the ships of the account carry; whoever keeps the inventory sets it.</summary>
    public static Func<Session, Fitting?>? OfAccount { get; set; }

    public static Fitting Of(Session session) =>
        OfAccount?.Invoke(session) ?? Fittings.Usual(BaseItemRow.GetRow<ShipRow>(session.Account.Get<Profile>().Ship)!, 1);
}
