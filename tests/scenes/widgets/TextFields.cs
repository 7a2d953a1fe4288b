/*
 * Sends taps, typed text and key presses to three input fields: a limited one, a hidden one and
 * one of many lines. Text goes in through Input.TellTyped and editing keys through Type, and both
 * are meant for the field tapped last. The steps build on each other: the cut, for one, needs the
 * selection made just before it.
 */
using System.Numerics;
using Zorth.Engine;

namespace Zorth.Scenes;

public sealed class TextFields : WidgetScene
{
    protected override void Play()
    {
        var name = Put("input", "Name").Require<InputField>();
        name.Placeholder!.Text = "Your name";
        // The sentence typed below has 38 characters, so it fits.
        name.Limit = 40;
        var secret = Put("input", "Secret").Require<InputField>();
        secret.Hidden = true;
        var letter = Put("input", "Letter", new Vector2(900, 300)).Require<InputField>();
        letter.ManyLines = letter.Label!.Wraps = true;
        letter.Label.Row = TextRow.Top;

        // Presses all keys in the given order before letting any go, so a modifier named first is
        // down when the next key arrives.
        void Type(params Key[] keys)
        {
            foreach (var key in keys)
                Input.TellKey(key, true);
            foreach (var key in keys)
                Input.TellKey(key, false);
        }

        Then("tap the field", () => Tap(name.Object));
        Then("it still says what belongs there", () => Assert.True(name.Placeholder.Object.Active));
        Then("write more than it can show", () => Input.TellTyped("Captain Marlow of the good ship Marlin"));
        Then("that hint is gone", () => Assert.False(name.Placeholder.Object.Active));
        Then("take the last word back", () => Type(Key.LeftControl, Key.Backspace));
        // The space before the removed word stays, and the clipboard check below expects it too.
        Then("it is gone", () => Assert.Equal("Captain Marlow of the good ship ", name.Text));
        Then("copy all", () => Type(Key.LeftControl, Key.A));
        Then("and cut it", () => Type(Key.LeftControl, Key.X));
        Then("it is in the clipboard", () => Assert.Equal(("", "Captain Marlow of the good ship "), (name.Text, Device.Clipboard)));
        Then("type a secret", () => Tap(secret.Object));
        Then("nobody can read it", () => Input.TellTyped("anchor"));
        Then("write a letter", () => Tap(letter.Object));
        Then("first line", () => Input.TellTyped("Dear captain,"));
        Then("next line", () => Type(Key.Enter));
        Then("a long one", () => Input.TellTyped("the harbour is full of gulls, and all of them have an opinion about your ship."));
        Then("up and to the end", () => Type(Key.Up));
        Then("select up to the start of the line", () => Type(Key.LeftShift, Key.Home));
        Then("Escape ends it", () => Type(Key.Escape));
        Then("keys are free again", () => Assert.Null(Input.TypingInto));
    }
}
