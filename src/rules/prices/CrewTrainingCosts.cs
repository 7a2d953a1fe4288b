using Zorth.Rules.Tables;

namespace Zorth.Rules.Prices;

/// <summary>What a crew member's next levels take: time, which premium shortens, and hard currency for those who won't wait.</summary>
public static class CrewTrainingCosts
{
    public const uint FirstCrewMember = 20;

    public const int MinQuickSteps = 3;
    public const int MaxQuickSteps = 5;

    /// <summary>Whether a captain of this level may buy several levels at once, whatever each of them asks for.</summary>
    public static bool IsQuickOffered(uint captainLevel) => StaticData.GetConfigBoolOrDefault("ENABLE_CREW_QUICK_TRAINING", false)
        && captainLevel >= StaticData.GetConfigIntOrDefault("QUICK_TRAINING_MIN_CAPTAIN_LEVEL", 0);

    private static float PremiumFactor => StaticData.GetConfigFloat("PREMIUM_TRAINING_SPEED_FACTOR");

    /// <summary>Null above the highest level.</summary>
    public static CrewLevelRow? LevelRow(uint member, int level)
    {
        var name = CrewRow.Get(member).IDText;
        return StaticData.CrewLevels.SingleOrDefault(row => row.IDText == name && row.Level == level);
    }

    /// <summary>Seconds.</summary>
    public static int Time(CrewLevelRow row, bool isPremium) => isPremium ? (int)(PremiumFactor * row.TrainingTime) : row.TrainingTime;

    /// <summary>Hard currency that ends a training at once; the very first one is a present.</summary>
    /// <param name="level">Before the training.</param>
    public static int FinishPrice(uint member, int level, int secondsLeft, bool isPremium) =>
        member == FirstCrewMember && level == 0 ? 0 : HardCurrency.TimeToHC(isPremium ? (int)(secondsLeft / PremiumFactor) : secondsLeft, 1);

    /// <summary>Hard currency for several levels at once; throws for a number that isn't on offer.</summary>
    public static int QuickPrice(IReadOnlyCollection<CrewLevelRow> levels, bool isPremium)
    {
        var discount = StaticData.QuickTrainingDiscounts.Single(row => row.LevelCount == levels.Count);
        return levels.Sum(row => HardCurrency.ConvertToHC(1 - discount.PriceMultiplier, new Price(row.Currency, row.Price)))
            + HardCurrency.TimeToHC(levels.Sum(row => Time(row, isPremium)), discount.TrainingTimeMultiplier);
    }
}
