namespace Zorth.Practice;

/// <summary>The reward of a battle for a new captain; see <see cref="LevelScaling"/> for the others.</summary>
public readonly record struct BattleReward(int Gold, int Sugar, int Pearls, uint Xp)
{
    public static readonly BattleReward Victory = new(120, 60, 2, 120);
    public static readonly BattleReward Defeat = new(70, 35, 1, 80);
}
