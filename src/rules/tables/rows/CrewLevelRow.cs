/*
 * Holds what one level of a crew member requires, in captain level, XP, time and price, and its
 * talents.
 */
using Zorth.Data;

namespace Zorth.Rules.Tables;

public sealed partial class CrewLevelRow : BaseRow
{
    public string IDText = "";
    public int Level;
    public int CaptainRequirement;
    public int XP;
    public int TrainingTime;
    public int Price;
    public ResourceType.Type Currency;
    public List<string> Talents = [];
}
