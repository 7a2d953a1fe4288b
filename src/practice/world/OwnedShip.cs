using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A ship of one of the world's captains.</summary>
/// <param name="Rarity">Of the items aboard.</param>
/// <param name="Paint">The item that the hull is painted with; 0 for the yard's own colour.</param>
public sealed record OwnedShip(ShipRow Row, int Level, int Rarity, uint Paint)
{
    public Fitting Fitting => Fittings.Usual(Row, Level, Rarity);
}
