namespace Zorth.Engine.Tests;

public class SoundTests
{
    private static SoundBook Read()
    {
        var book = SoundBook.Read(Path.Combine(Content.Root, "sounds"));
        Assert.NotEmpty(book.RecipeNames);
        Assert.Empty(book.Problems);
        return book;
    }

    [Fact]
    public void EveryRecipeHasItsLoudnessASilentEndAndNoSeam()
    {
        var book = Read();
        var faults = new List<string>();
        Parallel.ForEach(book.RecipeNames.ToArray(), name =>
        {
            var recipe = book.Recipe(name)!;
            for (var version = 0; version < recipe.Versions; version++)
            {
                var samples = recipe.Render(version).ToFloats()[0];
                var peak = samples.Max(MathF.Abs);
                var loud = Loudness.Measure([samples], 400);
                var fault = float.IsNaN(loud) || MathF.Abs(loud - recipe.Loud) > 1.5f ? $"is {loud:0.0} loud, not {recipe.Loud}"
                    : Decibels.FromGain(peak) > -0.9f ? $"peaks at {Decibels.FromGain(peak):0.0}"
                    : !recipe.Loops && samples[^32..].Max(MathF.Abs) > 0.01f ? "has a loud end"
                    : recipe.Loops && MathF.Abs(samples[0] - samples[^1]) > 1.5f * Enumerable.Range(1, samples.Length - 1).Max(i => MathF.Abs(samples[i] - samples[i - 1])) ? "has a seam"
                    : null;
                if (fault != null)
                    lock (faults)
                        faults.Add($"{name} {version} {fault}");
            }
        });
        Assert.Empty(faults);
    }

    [Fact]
    public void EveryPieceIsWholeBarsLong()
    {
        var book = Read();
        var faults = new List<string>();
        Parallel.ForEach(book.PieceNames.Where(n => n.StartsWith("nature") || n.StartsWith("music") || n.StartsWith("winter/win")).ToArray(), name =>
        {
            var piece = book.Render(name).GetAwaiter().GetResult()[0];
            var loud = Loudness.Measure(piece.ToFloats(), 3000);
            var bars = piece.Seconds / (240 / (name.StartsWith("music/menu_") ? 108 : name.StartsWith("music") ? 90 : book.BpmOf(name.Split('/')[0])));
            if (piece.Loops && Math.Abs(bars - Math.Round(bars)) > 0.001 || loud is > -10 or < -40 || float.IsNaN(loud))
                lock (faults)
                    faults.Add($"{name}: {bars:0.000} bars, {loud:0.0} loud");
        });
        Assert.Empty(faults);
    }

    [Fact]
    public void VoicesStopAtOnceAndMusicChangesOnTheBarLine()
    {
        using var loop = new HeadlessLoop();
        SoundEvents.Load(Path.Combine(Content.Root, "sounds"));
        foreach (var name in (string[])["nature/battle_idle", "nature/battle_normal", "burn"])
            SoundEvents.Book.Render(SoundEvents.Book.Resolve(name)!).Wait();
        SoundEvents.Post("playerBurnStart");
        loop.Step(2);
        Assert.True(SoundEvents.IsPlaying("playerBurnStart"));
        SoundEvents.Post("stopSFX", SoundAction.StopAll);
        loop.Step(3);
        Assert.False(SoundEvents.IsPlaying("playerBurnStart"));

        SoundEvents.Post("nature/battle_idle");
        var bar = 240.0 / 126;
        var start = SoundClock.Now;
        loop.RunUntil(() => SoundClock.Now - start >= 2 * bar - 0.02, 10);
        SoundEvents.Post("nature/battle_idle", SoundAction.Stop);
        SoundEvents.Post("nature/battle_normal");
        loop.Step(6);
        var normal = Mixer.Voices.Single(v => v.EventName == "nature/battle_normal");
        Assert.InRange(SoundClock.Now - start - 2 * bar - normal.Position / Synth.Rate, -0.002, 0.002);
        Assert.False(SoundEvents.IsPlaying("nature/battle_idle"));
    }
}
