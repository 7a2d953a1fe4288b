/*
 * Walks a copy of the permission screen through a refusal, a final refusal, a restart and at last
 * a grant. Phone takes the part of the system: it records what was asked and gives the answers.
 * Each check compares the names of the visible buttons, which tell the screen's state. A restart
 * is played by destroying the copy and making another, while the same phone and preferences stay.
 */
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.StandIns;

namespace Zorth.Scenes;

/// <summary>What a phone's player reads before the start, if the game needs a permission of them.</summary>
public sealed class PermissionQuestions : GameScene
{
    private const string Buttons = "Question/Panel/Buttons";

    private readonly Phone m_phone = new();
    private SceneObject m_question = null!;

    /// <summary>
    /// Names in the order of the row, joined by spaces. ActiveInScene also leaves out buttons whose
    /// parent is hidden, so a hidden question gives no names.
    /// </summary>
    private string Shown => string.Join(' ', m_question.Find(Buttons)!.Children.Where(button => button.ActiveInScene).Select(button => button.Name));

    /// <summary>
    /// The button is looked up when the step runs, not when it is queued, so after a restart the
    /// tap reaches the new copy.
    /// </summary>
    private void ThenPress(string button) => Then("tap " + button, () => Tap(m_question.Find($"{Buttons}/{button}")!));

    private void Begin()
    {
        m_question = Content.Load<SceneObject>("permissionsLook")!.CopyDetached("Permissions");
        Engine.Scenes.Add(m_question);
    }

    protected override void Play()
    {
        Preferences.Open(null);
        Begin();
        ThenSee("it is explained first", () => Shown == "Continue" && m_phone.Asked == null);
        ThenPress("Continue");
        ThenSee("then the system asks", () => Shown == "" && m_phone.Asked == "android.permission.WRITE_EXTERNAL_STORAGE");
        Then("no", m_phone.Refuse);
        ThenSee("it is explained again", () => Shown == "Continue");
        ThenPress("Continue");
        Then("no, and never again", () =>
        {
            // Set before the refusal, so that the screen already finds it when it handles the
            // answer.
            m_phone.AsksAgain = false;
            m_phone.Refuse();
        });
        ThenSee("only the settings can help", () => Shown == "MoreInfo Settings");
        Then("start the game another time", () =>
        {
            m_question.Destroy();
            Begin();
        });
        ThenSee("that is known", () => Shown == "MoreInfo Settings");
        // Coming back without having been in the settings must change nothing; the same call after
        // the tap on Settings finds the permission granted.
        Then("come back as before", () => GameLoop.TellPause(false));
        ThenSee("it still stands there", () => Shown == "MoreInfo Settings" && !AndroidPermissionsControllerImpl.AndroidPermissionGranted);
        ThenPress("Settings");
        Then("come back with it", () => GameLoop.TellPause(false));
        ThenSee("the game may start", () => Shown == "" && AndroidPermissionsControllerImpl.AndroidPermissionGranted);
    }

    internal override void Close()
    {
        // The question was added to the engine's scenes directly, so it is taken away here along
        // with the phone.
        m_question.Destroy();
        m_phone.Dispose();
        base.Close();
    }
}
