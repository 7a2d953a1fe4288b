using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Reads every text of a scene at each step, in all languages and in windows of several shapes.</summary>
internal static class TextSurvey
{
    public static readonly string[] Languages = ["en", "de", "fr", "es", "fi"];

    private static readonly (int Width, int Height)[] s_shapes = [(1024, 768), (1600, 900), (2520, 1080)];

    /// <summary>Texts that don't follow a change of the language are seen only by who plays the whole scene in it: --texts does, once in each shape.</summary>
    public static IEnumerable<string> Read(string name, string language) =>
        s_shapes.SelectMany(shape => Read(name, language, shape.Width, shape.Height).Select(fault => $"{name}, {language}, {shape.Width}x{shape.Height}, {fault}"));

    private static List<string> Read(string name, string language, int width, int height)
    {
        using var loop = new HeadlessLoop(width, height, 1 / 30f);
        Preferences.Open(null);
        ZorthPrefs.SetString("locale", language);
        var scene = SceneList.Make(name);
        scene.Open();
        loop.Run(0.5);
        var found = Look(scene).ToList();
        foreach (var step in scene.Steps)
        {
            try { step.Run(); }
            catch (Xunit.Sdk.XunitException) { /* What a step expects it may expect in English. */ }
            catch (Exception e)
            {
                found.Add($"can't go on at \"{step.Name}\": {e.Message}");
                break;
            }
            loop.Run(step.Seconds);
            found.AddRange(Look(scene).Select(fault => $"\"{step.Name}\", {fault}"));
        }
        scene.Close();
        loop.Step(2);
        Preferences.Open(null);
        return found;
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
