/*
 * Renders the game's real sounds and listens to them by numbers: loudness, peaks, seams, bars and
 * beats. The first tests read a SoundBook and check recipes and pieces one by one. The later ones
 * load the static SoundEvents, most of them with a HeadlessLoop, post events, step frames and look
 * at the voices in Mixer. Sounds are rendered before they are posted there, since otherwise the
 * moment at which they start would depend on the speed of the machine.
 */
using System.Numerics;

namespace Zorth.Engine.Tests;

public class SoundTests
{
    /// <summary>
    /// An empty book would let the loops over its names pass without checking anything, so it has
    /// to hold recipes and have no problems.
    /// </summary>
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
        // Recipes are rendered on several threads, so the list of faults is locked. Faults are
        // gathered and not asserted at once, and one run names them all.
        Parallel.ForEach(book.RecipeNames.ToArray(), name =>
        {
            var recipe = book.Recipe(name)!;
            for (var version = 0; version < recipe.Versions; version++)
            {
                var samples = recipe.Render(version).ToFloats()[0];
                var peak = samples.Max(MathF.Abs);
                var loud = Loudness.Measure([samples], 400);
                // The first fault that applies is reported, and null means none. NaN needs its own
                // question, as every comparison with it is false. A loop has a seam if the jump
                // from its last sample to its first is over 1.5 times the largest step inside it;
                // other sounds must end below 0.01 in their last 32 samples.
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

    /// <summary>How much louder the low drums are just after the bar lines than just before.</summary>
    private static double Beat(SoundBuffer piece, double bar)
    {
        var samples = piece.ToFloats()[0];
        // Filters the samples in place, so that the energies below are those of the low drums and
        // not of the melody.
        new SoundFilter(FilterKind.Low, new Sweep(150, 150, 0), 0.7f).Run(samples, 0);
        double Energy(double from, double to) => samples.AsSpan((int)(from * Synth.Rate)..(int)(to * Synth.Rate)).ToArray().Sum(v => v * v);
        double before = 0, after = 0;
        // Begins at the second bar line, as there is nothing before the first, and stops 0.1
        // seconds before the end so that both windows lie within the piece. Each window is 48
        // milliseconds long; the 2 milliseconds left out before the line keep an early attack from
        // counting as before.
        for (var line = bar; line < piece.Seconds - 0.1; line += bar)
        {
            before += Energy(line - 0.05, line - 0.002);
            after += Energy(line, line + 0.048);
        }
        return after / before;
    }

    [Fact]
    public void EveryPieceHasWholeBarsAndItsBeat()
    {
        var book = Read();
        var faults = new List<string>();
        string[] others = ["winter/battle_idle", "winter/win", "city/battle_normal", "fireash/battle_intensive"];
        Parallel.ForEach(book.PieceNames.Where(n => n.StartsWith("nature") || n.StartsWith("music") || others.Contains(n)).ToArray(), name =>
        {
            var piece = book.Render(name).GetAwaiter().GetResult()[0];
            var loud = Loudness.Measure(piece.ToFloats(), 3000);
            // Four beats of 60 seconds, divided by the beats per minute, give the length of a bar
            // in seconds.
            var bar = 240 / (name.StartsWith("music/menu_") ? 108 : name.StartsWith("music") ? 90 : book.BpmOf(name.Split('/')[0]));
            var bars = piece.Seconds / bar;
            // Only battle music must have a beat. The others get 9, which passes the limit of 3
            // below.
            var beat = name.Contains("/battle") ? Beat(piece, bar) : 9;
            var left = piece.ToFloats()[0];
            var seam = piece.Loops && MathF.Abs(left[0] - left[^1]) > Enumerable.Range(1, left.Length - 1).Max(i => MathF.Abs(left[i] - left[i - 1]));
            // The && binds first: whole bars are asked only of pieces that loop, and loudness and
            // beat of all. A piece of 8.002 bars would fail, as it may be off by no more than
            // 0.001.
            if (piece.Loops && Math.Abs(bars - Math.Round(bars)) > 0.001 || loud is > -15 or < -34 || float.IsNaN(loud) || beat < 3 || seam)
                lock (faults)
                    faults.Add($"{name}: {bars:0.000} bars, {loud:0.0} loud, beat {beat:0.0}{(seam ? ", a seam" : "")}");
        });
        Assert.Empty(faults);
    }

    /// <summary>Ten ships in a fight with music: loud, but never above the ceiling, and the player's own signals come through.</summary>
    [Fact]
    public void AWholeFightFitsIntoTheMix()
    {
        using var loop = new HeadlessLoop();
        SoundEvents.Load(Path.Combine(Content.Root, "sounds"));
        string[] sounds = ["cannon", "cannon", "rapid", "rapid", "rapid", "rapid", "hit", "hit", "hit", "smallDamage", "bigDamage", "splash", "splash", "sink", "mortar"];
        foreach (var name in sounds.Distinct().Append("nature/battle_intensive").Append("weaponReload"))
            SoundEvents.Book.Render(SoundEvents.Book.Resolve(name)!).Wait();
        // A fixed seed gives the same fight in each run, so the limits below can be narrow.
        var random = new Random(5);
        var ships = Enumerable.Range(0, 10).Select(i =>
        {
            var ship = SceneObject.Create($"Ship {i}");
            // The upper limit of Next is excluded, so x runs from -15 to 15. The ships stand 2
            // apart in z, from 4 to 22.
            ship.Transform.Position = new Vector3(random.Next(-15, 16), 0, 4 + i * 2);
            return ship;
        }).ToArray();
        SoundEvents.Listener = (Vector3.Zero, Vector3.UnitX, 4);
        SoundEvents.Post("nature/battle_intensive");
        // The samples of one frame at 60 frames a second. 600 frames make ten seconds, with a shot
        // in every fourth frame, 150 in all.
        var heard = new float[Synth.Rate / 60];
        var all = new List<float>();
        for (var frame = 0; frame < 600; frame++)
        {
            if (frame % 4 == 0)
                SoundEvents.Post(sounds[random.Next(sounds.Length)], owner: ships[random.Next(ships.Length)]);
            loop.Step();
            // Has to follow each step, as only the latest samples can be fetched. Fetching less
            // often would leave holes in what is measured.
            SoundEvents.CopyLatest(heard);
            all.AddRange(heard);
        }
        var samples = all.ToArray();
        Assert.InRange(Decibels.FromGain(samples.Max(MathF.Abs)), -12, -0.9);
        Assert.InRange(Loudness.Measure([samples, samples], 9900), -24, -14);

        // To starboard is on the right.
        var ofShips = Mixer.Voices.Where(v => v.Owner != null && v.Owner.Transform.Position.X != 0).ToList();
        // Assert.All passes on an empty list, so there must be voices to check. Ships at x = 0
        // were left out because they are on neither side.
        Assert.NotEmpty(ofShips);
        Assert.All(ofShips, v => Assert.Equal(MathF.Sign(v.Owner!.Transform.Position.X), MathF.Sign(v.WantedRight - v.WantedLeft)));

        SoundEvents.Post("weaponReload");
        // Two frames after its start the player's own signal must still have more than 0.8 of its
        // loudness, in spite of the fight around it.
        loop.Step(2);
        Assert.Contains(Mixer.Voices, v => v.EventName == "weaponReload" && v.Loudness > 0.8f);
    }

    [Fact]
    public void WhatBeganFarAwayIsDullerThanTheAirMakesIt()
    {
        using var loop = new HeadlessLoop();
        SoundEvents.Load(Path.Combine(Content.Root, "sounds"));
        SoundEvents.Book.Render("bighit").Wait();
        SoundEvents.Listener = (Vector3.Zero, Vector3.UnitX, 4);
        // Each call makes its own blast, so Single finds just the voice of this call even while
        // earlier ones still sound.
        float Clearness(float distance, bool isTold)
        {
            var blast = SceneObject.Create("Blast");
            blast.Transform.Position = new Vector3(0, 0, distance);
            // Set before the event is posted, as the distance has to be known when the sound
            // starts.
            if (isTold)
                SoundEvents.SetParameter("bighit", blast, distance, "distance");
            SoundEvents.Post("bighit", owner: blast);
            loop.Step(3);
            return Mixer.Voices.Single(v => v.Owner == blast).Clearness;
        }

        Assert.Equal(1, Clearness(3, true));
        // Both blasts are 24 away, so the air dulls them alike. Being told the distance must take
        // away another 20 to 80 percent.
        Assert.InRange(Clearness(24, true), 0.2f * Clearness(24, false), 0.8f * Clearness(24, false));
    }

    [Fact]
    public void MusicThatNobodyWantsAnyMoreIsNotRendered()
    {
        SoundEvents.Load(Path.Combine(Content.Root, "sounds"));
        foreach (var name in (string[])["winter/battle_idle", "winter/win", "city/win"])
            SoundEvents.Prepare(name);
        // The first piece may already be in work by now, which is why it isn't checked below.
        // "winter/win" must be dropped from the queue, while "city/win" doesn't match the prefix
        // and stays.
        SoundEvents.Forget("winter/");
        SoundEvents.Preparing.Wait();
        // What was ready would be there at once.
        Assert.Equal([false, true], new[] { "winter/win", "city/win" }.Select(name => SoundEvents.Book.Render(name).IsCompleted));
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
        // Stops 0.02 seconds before the second bar line. At 126 beats a minute a bar lasts 1.905
        // seconds, so this is at about 3.79 of 3.81 seconds. The change is asked for just before
        // the line and must wait for it.
        loop.RunUntil(() => SoundClock.Now - start >= 2 * bar - 0.02, 10);
        SoundEvents.Post("nature/battle_idle", SoundAction.Stop);
        SoundEvents.Post("nature/battle_normal");
        loop.Step(6);
        var normal = Mixer.Voices.Single(v => v.EventName == "nature/battle_normal");
        // The time now less what the voice has already played is when it began. That must be the
        // bar line to within 2 milliseconds, however the frames fall.
        Assert.InRange(SoundClock.Now - start - 2 * bar - normal.Position / Synth.Rate, -0.002, 0.002);
        Assert.False(SoundEvents.IsPlaying("nature/battle_idle"));
    }
}
