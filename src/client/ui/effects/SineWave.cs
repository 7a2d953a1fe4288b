using Zorth.Engine;

namespace Zorth.Client.Ui;

/// <summary>The wave from 0 to 1 that pulsing things follow; a full cycle takes 2 seconds at a period length of 1.</summary>
internal static class SineWave
{
    public static float At(float phase, float periodLength) =>
        Math.Clamp((MathF.Sin((GameTime.SinceSceneLoad * MathF.PI + phase) * periodLength) + 1) / 2, 0, 1);

    /// <summary>A phase for <see cref="At"/>: 0, or a random one, so that several objects don't pulse together.</summary>
    public static float Phase(bool random) => random ? Chance.Dice.NextSingle() * MathF.PI : 0;
}
