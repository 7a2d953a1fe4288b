using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>What training a crew member costs: time, which premium shortens, and hard currency to finish at once.</summary>
public static class CrewTrainingCosts
{
    public const uint FirstCrewMember = 20;

    public const int MinQuickSteps = 3;
    public const int MaxQuickSteps = 5;

    /// <summary>Whether captains of this level can buy several levels at once. Each of those levels may still require a higher captain level.</summary>
    public static bool IsQuickOffered(uint captainLevel) => StaticData.GetConfigBoolOrDefault("ENABLE_CREW_QUICK_TRAINING", false)
        && captainLevel >= StaticData.GetConfigIntOrDefault("QUICK_TRAINING_MIN_CAPTAIN_LEVEL", 0);

    private static float PremiumFactor => StaticData.GetConfigFloat("PREMIUM_TRAINING_SPEED_FACTOR");

    /// <summary>The row of a crew member's level; null above the highest one.</summary>
    public static CrewLevelRow? LevelRow(uint member, int level)
    {
        var name = CrewRow.Get(member).IDText;
        return StaticData.CrewLevels.SingleOrDefault(row => row.IDText == name && row.Level == level);
    }

    /// <summary>How long the training to a level takes, in seconds.</summary>
    public static int TrainingSeconds(CrewLevelRow row, bool isPremium) => isPremium ? (int)(PremiumFactor * row.TrainingTime) : row.TrainingTime;

    /// <summary>The price in hard currency for finishing a training at once; free for the first training of the first crew member.</summary>
    /// <param name="level">The level before the training.</param>
    public static int FinishPrice(uint member, int level, int secondsLeft, bool isPremium) =>
        member == FirstCrewMember && level == 0 ? 0 : HardCurrency.TimeToHC(isPremium ? (int)(secondsLeft / PremiumFactor) : secondsLeft, 1);

    /// <summary>The price in hard currency for several levels at once; throws for a number of levels that isn't offered.</summary>
    public static int QuickPrice(IReadOnlyCollection<CrewLevelRow> levels, bool isPremium)
    {
        var discount = StaticData.QuickTrainingDiscounts.Single(row => row.LevelCount == levels.Count);
        return levels.Sum(row => HardCurrency.ConvertToHC(1 - discount.PriceMultiplier, new Price(row.Currency, row.Price)))
            + HardCurrency.TimeToHC(levels.Sum(row => TrainingSeconds(row, isPremium)), discount.TrainingTimeMultiplier);
    }
}
