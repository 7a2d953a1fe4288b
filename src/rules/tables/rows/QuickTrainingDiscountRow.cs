namespace Zorth.Rules.Tables;

public sealed partial class QuickTrainingDiscountRow : BaseRow
{
    /// <summary>How many levels are trained at once.</summary>
    public int LevelCount;
    public float PriceMultiplier;
    public float TrainingTimeMultiplier;
}
