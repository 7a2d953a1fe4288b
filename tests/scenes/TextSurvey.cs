using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>Reads every text of a scene at each step, in all languages and in windows of several shapes.</summary>
internal static class TextSurvey
{
    public static readonly string[] Languages = ["en", "de", "fr", "es", "fi"];

    private static readonly (int Width, int Height)[] s_shapes = [(1024, 768), (1600, 900), (2520, 1080)];

    /// <summary>Two languages whose every text says which of them it is in.</summary>
    private static readonly (string Language, char Mark)[] s_marked = [("en", '\u00b9'), ("de", '\u00b2')];

    /// <summary>Plays the whole scene in a language, once in each shape.</summary>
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

    /// <summary>Puts a sign before each text of two languages.</summary>
    private static string? Mark(string? table)
    {
        if (table == null)
            return null;
        var rows = CSV.Parse(table);
        foreach (var (language, mark) in s_marked)
        {
            var column = Array.IndexOf(rows[0], language);
            foreach (var row in rows.Skip(1).Where(row => row[0] is { } id && !id.StartsWith("LANGUAGE_", StringComparison.Ordinal)))
                row[column] = mark + row[column];
        }
        return string.Join('\n', rows.Select(row => string.Join(',', row.Select(cell => $"\"{cell?.Replace("\"", "\"\"")}\""))));
    }

    /// <summary>Plays a scene while the language changes at each step, and finds the texts that stay in the one before.</summary>
    public static List<string> FindStale(string name)
    {
        using var loop = new HeadlessLoop(1024, 768);
        Preferences.Open(null);
        ZorthPrefs.SetString("locale", s_marked[0].Language);
        GameScene.ChangeTexts = Mark;
        try
        {
            var scene = SceneList.Make(name);
            scene.Open();
            var found = new List<string>();
            if (!scene.HasTexts)
                return found;
            loop.Run(0.5);
            for (var i = 0; i < scene.Steps.Count; i++)
            {
                Localization.Instance.SetLocale(s_marked[(i + 1) % 2].Language, false);
                loop.Step();
                Look("before");
                // What a step expects it may expect in English.
                try { scene.Steps[i].Run(); }
                catch (Xunit.Sdk.XunitException) { }
                loop.Run(scene.Steps[i].Seconds);
                Look("after");

                void Look(string when)
                {
                    var other = s_marked.First(marked => marked.Language != Localization.Instance.Locale).Mark;
                    found.AddRange(Engine.Scenes.FindAll<Label>(true).Where(label => label.Text.Contains(other) && !IsWritten(label))
                        .Select(label => $"{when} \"{scene.Steps[i].Name}\", {label.Object.Path}: {label.Text}"));
                }
            }
            scene.Close();
            loop.Step(2);
            return found;
        }
        finally
        {
            GameScene.ChangeTexts = table => table;
            Preferences.Open(null);
        }
    }

    /// <summary>What players may change or copy keeps the language in which it was written.</summary>
    private static bool IsWritten(Label label) => label.GetInParents<InputField>() != null || label.Object.Path.Contains("ShareDialog/Words");

    private static IEnumerable<string> Look(TestScene scene) => TextFaults.Find().Where(fault => !scene.MeantSo.Any(fault.Contains));
}
