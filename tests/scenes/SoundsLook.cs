/*
 * Turns the sound files into steps, two for each file that has known recipes: one has Reader post
 * the recipes and their events in turn, the next asserts that the label shows the last name.
 */
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Every sound and what events make of it, one family after the other.</summary>
public sealed class SoundsLook : TestScene
{
    private const float Pause = 0.7f;

    /// <summary>Posts one event after the other.</summary>
    private sealed class Reader : Behaviour
    {
        public Label Line = null!;

        public void Play(string[] names)
        {
            // Ends a family that is still playing, so that two never post at the same time.
            StopAllRoutines();
            StartRoutine(PlayAll(names));
        }

        private System.Collections.IEnumerator PlayAll(string[] names)
        {
            foreach (var name in names)
            {
                Line.Text = name;
                SoundEvents.Post(name);
                yield return Wait.Seconds(Pause);
            }
            SoundEvents.Post("stopSFX", SoundAction.StopAll);
        }
    }

    protected override void Show()
    {
        SoundEvents.Load(Path.Combine(Content.Root, "sounds"));
        var line = Add("ui/title").Require<Label>();
        var reader = Canvas.AddComponent<Reader>(r => r.Line = line);
        var book = SoundEvents.Book;
        // Groups events by the first word of what they resolve to, which is matched with recipe
        // names below.
        var events = book.EventNames.ToLookup(name => book.Resolve(name)!.Split(' ')[0]);
        foreach (var file in Directory.EnumerateFiles(Path.Combine(Content.Root, "sounds"), "*.txt").Order(StringComparer.Ordinal))
        {
            var recipes = File.ReadLines(file).Where(l => l.Length > 0 && l[0] != '/' && !char.IsWhiteSpace(l[0])).Select(l => l.Split(' ')[0]).Where(book.RecipeNames.Contains);
            // A recipe comes first, then its events; one without events stands alone, since a
            // lookup gives an empty group for an unknown key.
            var names = recipes.SelectMany(recipe => events[recipe].Prepend(recipe)).ToArray();
            if (names.Length == 0)
                continue;
            // Three names take 3 * 0.7 + 0.5 = 2.6 seconds; the last is posted after about 1.4,
            // well before the check.
            Then(Path.GetFileNameWithoutExtension(file), () => reader.Play(names), names.Length * Pause + 0.5f);
            Then("all were heard", () => Assert.Equal(names[^1], line.Text), 0);
        }
    }
}
