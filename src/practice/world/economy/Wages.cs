namespace Zorth.Practice;

/// <summary>What a battle pays a new captain; see <see cref="Growth"/> for the others.</summary>
public readonly record struct Wages(int Gold, int Sugar, int Pearls, uint Xp)
{
    public static readonly Wages Victory = new(120, 60, 2, 120);
    public static readonly Wages Defeat = new(70, 35, 1, 80);
}
