/*
 * Plays the scenes without a window in two theories. One runs the steps and gathers logged errors
 * and text faults from the opening and after each step; the other leaves the playing to
 * TextSurvey.FindStale, which changes the language between steps.
 */
using Zorth.Engine;

namespace Zorth.Scenes;

public sealed class SceneTests
{
    /// <summary>All scenes, or only the one that SCENE names.</summary>
    public static IEnumerable<TheoryDataRow<string>> All =>
        SceneList.Names.Where(name => Environment.GetEnvironmentVariable("SCENE") is not { Length: > 0 } only || name == only).Select(name => new TheoryDataRow<string>(name));

    [Theory]
    [MemberData(nameof(All))]
    public void PlaysItsSteps(string name)
    {
        // In the narrowest window texts have the least room.
        using var loop = new HeadlessLoop(1024, 768);
        // What another scene has chosen in the options is no matter of this one.
        Preferences.Open(null);
        var problems = new List<string>();
        void Hear(LogLevel level, string text)
        {
            if (level == LogLevel.Error)
                problems.Add(text);
        }
        // The log outlives the test, so the finally block must take the listener off again, or
        // errors of later scenes would go to this list too.
        Log.Written += Hear;
        try
        {
            var scene = SceneList.Make(name);
            scene.Open();
            loop.Run(0.5);
            problems.AddRange(TextSurvey.ReadNow(loop, scene));
            foreach (var step in scene.Steps)
            {
                // A failed step ends the test at once, as later steps build on it, whereas logged
                // errors and text faults gather until the end.
                try { step.Run(); }
                catch (Exception e) { Assert.Fail($"Step \"{step.Name}\": {e.Message}"); }
                loop.Run(step.Seconds);
                problems.AddRange(TextSurvey.ReadNow(loop, scene).Select(fault => $"Step \"{step.Name}\", {fault}"));
            }
            scene.Close();
            loop.Step(2);
        }
        finally
        {
            Log.Written -= Hear;
        }
        Assert.True(problems.Count == 0, string.Join('\n', problems.Distinct().Take(20)));
    }

    [Theory]
    [MemberData(nameof(All))]
    public void TextsFollowTheLanguage(string name)
    {
        var stale = TextSurvey.FindStale(name);
        Assert.True(stale.Count == 0, string.Join('\n', stale.Distinct().Take(20)));
    }
}
