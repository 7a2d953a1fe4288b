/*
 * Holds a raffle board's slots, price of use and optional given currency.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class RaffleBoardRow : BaseRow
{
    public uint RaffleBoard;
    public int Slots;
    public ResourceType.Type UseCurrency;
    public int UsePrice;
    public ResourceType.Type? GiveCurrency;
}
