/*
 * Runs the test scenes from the command line. Run looks for --icon, --clicks and --texts in that
 * order and returns after the first it finds; otherwise it opens a window, either for pictures or
 * for browsing. Photograph drives the frames itself through window.Step, while Browse ties a list
 * and a button to local functions and leaves the frames to window.Run. Both put the ground in
 * before a scene opens, because TestScene.Close destroys the roots that came after Open.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>
/// --scenes [NAME] opens a window with all scenes to choose from and a button for the next step.
/// --pictures FOLDER [--size 1600x900] [NAME…] plays the named scenes (or all) and saves a picture after each step.
/// --clicks [--size 700x700] sees whether the system's mouse hits what it points at.
/// --texts [NAME…] plays them without a window and lists the texts that can't be read as they stand.
/// Each takes --language de.
/// --icon draws the program's icon again, from the sprite "startup/icon".
/// </summary>
internal static class SceneBrowser
{
    public static int Run(string[] args)
    {
        if (args.Contains("--icon"))
        {
            ProgramIcon.Draw();
            return 0;
        }
        (int, int)? size = Value(args, "--size")?.Split('x') is [var width, var height] ? (int.Parse(width), int.Parse(height)) : null;
        // An argument that equals a scene's class name counts wherever it stands. Other words are
        // passed over without a message, and with no name left the texts and pictures take all
        // scenes.
        var names = args.Where(SceneList.Names.Contains).ToArray();
        if (args.Contains("--clicks"))
            return ClickCheck.Run(size);
        var language = Value(args, "--language");
        if (args.Contains("--texts"))
        {
            // Without --language a scene is read in each of TextSurvey.Languages. The query is
            // lazy, so faults are printed while later scenes are still to be played, and they
            // don't change the exit code.
            foreach (var fault in (names.Length > 0 ? names : [.. SceneList.Names]).SelectMany(name =>
                (language != null ? [language] : TextSurvey.Languages).SelectMany(l => TextSurvey.Read(name, l))))
                Console.WriteLine(fault);
            return 0;
        }
        if (language != null)
            ZorthPrefs.SetString("locale", language);
        using var window = new GameWindow("Scenes", size ?? (1600, 900));
        // If no word follows --pictures, Value gives null and the browser opens instead.
        if (Value(args, "--pictures") is { } folder)
            Photograph(window, folder, names.Length > 0 ? names : [.. SceneList.Names]);
        else
            Browse(window, names.FirstOrDefault() ?? SceneList.Names.First());
        return 0;
    }

    /// <summary>
    /// The word after the option, so "--size 700x700" gives "700x700"; null if the option is
    /// missing or stands last.
    /// </summary>
    private static string? Value(string[] args, string option) => Array.IndexOf(args, option) is >= 0 and var at && at + 1 < args.Length ? args[at + 1] : null;

    private static void Photograph(GameWindow window, string folder, string[] names)
    {
        Directory.CreateDirectory(folder);
        foreach (var name in names)
        {
            var water = AddGround();
            var scene = SceneList.Make(name);
            scene.Open();
            void Shoot(float seconds, string step)
            {
                // The extra 1 gives a step of 0 seconds a frame too: 0.5 seconds make 16 frames, 0
                // seconds make one.
                for (var i = 0; i < seconds * 30 + 1; i++)
                    window.Step(1 / 30f);
                // Steps of zero length let loading go on without moving the scene's time past the
                // moment to be shown.
                while (Sprite.ArePending || !scene.IsReady)
                {
                    Thread.Sleep(10);
                    window.Step(0);
                }
                // Step "1 tap a button" of Widgets becomes "Widgets-1-tap-a-button", and the
                // screen's width is added, so pictures of different widths can share a folder.
                var file = string.Concat($"{name} {step}".Select(c => char.IsLetterOrDigit(c) ? c : '-'));
                window.Screenshot(Path.Combine(folder, $"{file}-{Device.ScreenWidth}.png"));
            }
            Shoot(0.5f, "0");
            for (var i = 0; i < scene.Steps.Count; i++)
            {
                // A failed step, assertions included, is only reported: its picture is still taken
                // and the later steps follow.
                try { scene.Steps[i].Run(); }
                catch (Exception e) { Console.WriteLine($"{name}, \"{scene.Steps[i].Name}\": {e.Message}"); }
                Shoot(scene.Steps[i].Seconds, $"{i + 1} {scene.Steps[i].Name}");
            }
            scene.Close();
            water.Destroy();
            window.Step(1 / 30f);
        }
    }

    /// <summary>Something like the sea to stand before.</summary>
    private static SceneObject AddGround()
    {
        // WeaponsLook finds this object by its name "Ground" to switch it off. Canvas and water
        // hang below it, so destroying it removes them as well.
        var eye = new SceneObject("Ground");
        eye.AddComponent<Camera>(c => (c.Order, c.Background, c.Layers) = (-1000, Colour.Black, 0));
        Engine.Scenes.Add(eye);
        var ground = SceneObject.Create("Canvas", eye, true);
        ground.AddComponent<Canvas>(c => (c.Camera, c.TakesPointers) = (eye.Get<Camera>(), false));
        var water = SceneObject.Create("Water", ground);
        water.AddComponent<Image>().Sprite = Sprite.Load("ui/water");
        water.Rect.Fill();
        return eye;
    }

    private static void Browse(GameWindow window, string first)
    {
        AddGround();
        TestScene? shown = null;
        var next = 0;
        Label? status = null;
        var tools = new SceneObject("Browser", true);
        tools.AddComponent<Canvas>().Order = 30000;
        Engine.Scenes.Add(tools);

        void Choose(string name)
        {
            // The old scene must close before the new one opens, or Open would count its roots as
            // earlier ones and the new scene's Close would leave them standing.
            shown?.Close();
            shown = SceneList.Make(name);
            next = 0;
            shown.Open();
            Tell("");
        }

        void Tell(string problem) =>
            status!.Text = problem.Length > 0 ? problem : next < shown!.Steps.Count ? $"Next: {shown.Steps[next].Name}" : "No more steps";

        void Go()
        {
            // A click after the last step starts the same scene afresh; the type's name is its key
            // in SceneList.
            if (next >= shown!.Steps.Count)
            {
                Choose(shown.GetType().Name);
                return;
            }
            try
            {
                // The count goes up before the step runs, so a step that throws isn't repeated:
                // its message stays until the next click, which takes the following step.
                shown.Steps[next++].Run();
                Tell("");
            }
            catch (Exception e)
            {
                Tell(e.Message);
            }
        }

        SceneObject Make(string template, Vector2 corner, Vector2 at, Vector2 size)
        {
            // Anchors and pivot share one corner, so "at" is the distance between that corner of
            // the canvas and the same corner of the copy.
            var made = Content.Load<SceneObject>(template)!.Copy(tools);
            (made.Rect.AnchorMin, made.Rect.AnchorMax, made.Rect.Pivot) = (corner, corner, corner);
            (made.Rect.AnchoredPosition, made.Rect.SizeDelta) = (at, size);
            return made;
        }

        var scenes = Make("ui/dropdown", Vector2.Zero, new Vector2(20, 20), new Vector2(420, 84)).Require<DropDown>();
        foreach (var name in SceneList.Names)
            scenes.Add(name);
        var step = Make("ui/button", Vector2.Zero, new Vector2(460, 14), new Vector2(220, 96));
        step.GetInChildren<Label>()!.Text = "Step";
        step.Require<Button>().Clicked.Add(Go);
        status = Make("ui/text", Vector2.Zero, new Vector2(710, 40), new Vector2(900, 40)).Require<Label>();
        status.Align = TextAlign.Left;
        // Set before Changed has a listener, so that only the Choose below opens the first scene.
        // Choose also needs the status label, which is made by now.
        scenes.Value = SceneList.Names.ToList().IndexOf(first);
        scenes.Changed.Add(index => Choose(SceneList.Names.ElementAt(index)));
        Choose(first);
        window.Run();
    }
}
