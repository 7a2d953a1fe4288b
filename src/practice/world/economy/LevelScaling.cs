using Zorth.Data;

namespace Zorth.Practice;

/// <summary>Scales gold and sugar rewards with the captain's level, since prices rise with it too.</summary>
public static class LevelScaling
{
    private const float PerLevel = 0.04f;

    /// <summary>The factor for rewards at a captain level; 1 at the first.</summary>
    public static float FactorAt(int captainLevel) => 1 + PerLevel * (captainLevel - 1);

    /// <summary>Scales an amount meant for a new captain to this level; only gold and sugar change.</summary>
    public static int Scale(ResourceType.Type type, int amount, int captainLevel) =>
        type is ResourceType.Type.SC_ITEM or ResourceType.Type.SC_CREW ? (int)MathF.Round(amount * FactorAt(captainLevel)) : amount;
}
