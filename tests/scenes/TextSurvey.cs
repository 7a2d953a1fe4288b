using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Reads every text of a scene at each step, in all languages and in windows of several shapes.</summary>
internal static class TextSurvey
{
    public static readonly string[] Languages = ["en", "de", "fr", "es", "fi"];

    private static readonly (int Width, int Height)[] s_shapes = [(1024, 768), (1600, 900), (2520, 1080)];

    /// <summary>Texts that don't follow a change of the language are seen only by who plays the whole scene in it: --texts does.</summary>
    public static IEnumerable<string> Read(string name, string language)
    {
        using var loop = new HeadlessLoop(frameSeconds: 1 / 30f);
        Preferences.Open(null);
        ZorthPrefs.SetString("locale", language);
        var scene = SceneList.Make(name);
        scene.Open();
        loop.Run(0.5);
        var found = LookAround();
        foreach (var step in scene.Steps)
        {
            // What a step expects it may expect in English.
            try { step.Run(); }
            catch (Xunit.Sdk.XunitException) { }
            loop.Run(step.Seconds);
            found.AddRange(LookAround().Select(fault => $"\"{step.Name}\", {fault}"));
        }
        scene.Close();
        loop.Step(2);
        Preferences.Open(null);
        return found.Select(fault => $"{name}, {language}, {fault}");

        List<string> LookAround()
        {
            var seen = new List<string>();
            foreach (var (width, height) in s_shapes)
            {
                loop.Resize(width, height);
                seen.AddRange(Look(scene).Select(fault => $"{width}x{height}: {fault}"));
            }
            loop.Resize(1600, 900);
            return seen;
        }
    }

    /// <summary>Looks at the present step in each language. No time passes meanwhile.</summary>
    public static IEnumerable<string> ReadNow(HeadlessLoop loop, TestScene scene)
    {
        var (seconds, spoken) = (loop.FrameSeconds, Localization.Instance.Locale);
        if (!scene.HasTexts || spoken == null)
            return [];
        loop.FrameSeconds = 0;
        var found = new List<string>();
        foreach (var language in Languages)
        {
            Localization.Instance.SetLocale(language, false);
            loop.Step();
            found.AddRange(Look(scene).Select(fault => $"{language}, {fault}"));
        }
        Localization.Instance.SetLocale(spoken, false);
        loop.Step();
        loop.FrameSeconds = seconds;
        return found;
    }

    private static IEnumerable<string> Look(TestScene scene) => TextFaults.Find().Where(fault => !scene.MeantSo.Any(fault.Contains));
}
