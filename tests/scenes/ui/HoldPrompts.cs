/*
 * Presses two prompts with two fingers and checks that they count as one hold: it begins with the
 * first finger and ends when the last one leaves. Each print is green just as long as its own
 * finger is on it.
 */
using Zorth.Engine;

namespace Zorth.Scenes;

/// <summary>Places that a tutorial asks the player to press and hold.</summary>
public sealed class HoldPrompts : GameScene
{
    /// <summary>
    /// Has to differ from the finger that Press and Release use, or the second touch wouldn't be
    /// one of its own.
    /// </summary>
    private const int SecondFinger = 901;

    protected override void Play()
    {
        var prompt = Add("fingerprints").Require<SamplePrompt>();
        SceneObject Print(string side) => prompt.Object.Find(side)!;
        bool IsGreen(string side) => Print(side).Require<Image>().Colour is { R: 0, G: > 0.7f, B: 0 };
        Then("press one", () => Press(Print("Left")));
        ThenSee("it is held, and green", () => (prompt.Held, prompt.Released) == (1, 0) && IsGreen("Left") && !IsGreen("Right"));
        Then("press the other, too", () => Pointers.Press(SecondFinger, Print("Right"), Pointers.MiddleOf(Print("Right"))));
        // Held stays at 1 although two fingers are down now.
        ThenSee("both are green; that counts no second time", () => prompt.Held == 1 && IsGreen("Left") && IsGreen("Right"));
        Then("let go of the first", Release);
        ThenSee("one is still held", () => prompt.Released == 0 && !IsGreen("Left"));
        Then("and of the other", () => Pointers.Release(SecondFinger));
        ThenSee("now it is let go", () => (prompt.Held, prompt.Released) == (1, 1) && !IsGreen("Right"));
    }
}
