using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>A ship of a simulated captain.</summary>
/// <param name="Rarity">The rarity of the items aboard.</param>
/// <param name="Skin">The item id of the ship's skin; 0 for none.</param>
public sealed record OwnedShip(ShipRow Row, int Level, int Rarity, uint Skin)
{
    public Fitting Fitting => Fittings.MakeDefault(Row, Level, Rarity);
}
