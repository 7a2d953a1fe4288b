using Zorth.Data;

namespace Zorth.Practice;

/// <summary>Gold and sugar are worth less to those who have come far, so that they get more.</summary>
public static class LevelScaling
{
    private const float PerLevel = 0.04f;

    public static float FactorAt(int captainLevel) => 1 + PerLevel * (captainLevel - 1);

    /// <summary>The amount that a captain of this level gets of what is meant for a new one.</summary>
    public static int Scale(ResourceType.Type type, int amount, int captainLevel) =>
        type is ResourceType.Type.SC_ITEM or ResourceType.Type.SC_CREW ? (int)MathF.Round(amount * FactorAt(captainLevel)) : amount;
}
