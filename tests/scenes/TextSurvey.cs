using Zorth.Engine;
using Zorth.Tables;

namespace Zorth.Scenes;

/// <summary>Plays scenes in a language and reads every text at each step, in windows of several shapes.</summary>
internal static class TextSurvey
{
    public static readonly string[] Languages = ["en", "de", "fr", "es", "fi"];

    private static readonly (int Width, int Height)[] s_shapes = [(1024, 768), (1600, 900), (2520, 1080)];

    public static IEnumerable<string> Read(string name, string language)
    {
        var found = new List<string>();
        using var loop = new HeadlessLoop(frameSeconds: 1 / 30f);
        Preferences.Open(null);
        ZorthPrefs.SetString("locale", language);
        var scene = SceneList.Make(name);
        scene.Open();
        loop.Run(0.5);
        Look("0");
        foreach (var step in scene.Steps)
        {
            // What a step expects it may expect in English.
            try { step.Run(); }
            catch (Xunit.Sdk.XunitException) { }
            loop.Run(step.Seconds);
            Look(step.Name);
        }
        scene.Close();
        loop.Step(2);
        Preferences.Open(null);
        return found;

        void Look(string step)
        {
            foreach (var (width, height) in s_shapes)
            {
                loop.Resize(width, height);
                found.AddRange(TextFaults.Find().Select(fault => $"{name}, \"{step}\", {language}, {width}x{height}: {fault}"));
            }
            loop.Resize(1600, 900);
        }
    }
}
