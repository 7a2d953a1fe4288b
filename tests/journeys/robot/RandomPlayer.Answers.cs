using System.Numerics;
using System.Runtime.CompilerServices;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Channel = Zorth.Proto.Channel;

namespace Zorth.Journeys;

// Whether what is pressed answers, and what is typed comes where one looks.
public sealed partial class RandomPlayer
{
    /// <summary>A button that looked as if it worked when it was pressed.</summary>
    private sealed class Call(Button button, Dialog? top, long account, long face)
    {
        public Button Button => button;
        public Dialog? Top => top;
        public long Account => account;

        /// <summary>What could be seen then.</summary>
        public long Before => face;

        /// <summary>The server has heard of it.</summary>
        public bool IsAsked { get; set; }

        public bool IsThere => button.IsAlive() && button.IsOn;
    }

    /// <summary>The last one on each screen: what it opens lies above it, and goes again.</summary>
    private readonly List<Call> m_calls = [];

    /// <summary>The one of this step.</summary>
    private Call? m_call;

    /// <summary>One that opened something.</summary>
    private Call? m_again;

    /// <summary>What has answered, with what could be seen and was owned then: the same press on the same screen answers again.</summary>
    private readonly HashSet<(Button, long, long)> m_answering = [];

    /// <summary>What can be seen, but for what runs by itself, such as numbers, and for how buttons look below the mouse.</summary>
    private static long Face
    {
        get
        {
            var sum = 0L;
            foreach (var graphic in Scenes.FindAll<Graphic>())
            {
                sum += HashCode.Combine(RuntimeHelpers.GetHashCode(graphic), graphic switch
                {
                    Label { Text: var text } when !text.Any(char.IsDigit) => text.GetHashCode(StringComparison.Ordinal),
                    Image when graphic.Get<Control>() is { } control => HashCode.Combine(control.Style, (control as Toggle)?.Value),
                    Image { Sprite: { } sprite } => RuntimeHelpers.GetHashCode(sprite),
                    _ => 0,
                });
            }
            foreach (var list in Scenes.FindAll<ScrollView>())
                sum += HashCode.Combine(list.NormalizedPosition);
            return sum;
        }
    }

    private void Expect(Button button)
    {
        m_calls.RemoveAll(call => call.Top == m_top || !call.Button.IsAlive());
        m_calls.Add(m_call = new Call(button, m_top, Digest, Face));
    }

    /// <summary>Clicks where the mouse is, and hears whether the button sounds and asks the server for something.</summary>
    private void ClickAndHear(Vector2 place)
    {
        var (call, button) = (m_call, m_call?.Button);
        var isPressed = false;
        var heard = new List<string>();
        void Hear()
        {
            isPressed = true;
            call!.IsAsked = RealtimeConnection.Instance?.RTC.MakeReceipt(Channel.Semantic.Control)() == false;
        }

        void Listen(string name, SoundAction action, SceneObject? owner, string? plays)
        {
            if (action == SoundAction.Play)
                heard.Add(name);
        }

        // Who has written nothing sends nothing.
        if (string.IsNullOrWhiteSpace(call?.Button.Object.Parent?.GetInChildren<InputField>()?.Text ?? "-"))
            m_call = null;
        button?.Clicked.Add(Hear);
        SoundEvents.Posted += Listen;
        var isSeen = button != null && Pointers.Counts(button.Object);
        Click(place);
        // What has only just come up, or was uncovered in this very moment, takes no press.
        if (!isPressed && (!isSeen || !Pointers.Counts(button!.Object)))
            m_call = null;
        SoundEvents.Posted -= Listen;
        button?.Clicked.Remove(Hear);
        // A list that closes at a press beside it is silent.
        if (isPressed && heard.Count == 0 && button!.Object.Name != "Backdrop")
            Assert.Fail($"{button!.Object.Path} is pressed without a sound");
        if (isPressed && heard.Count(sound => sound == "ui/ui_select") > 1)
            Assert.Fail($"{button!.Object.Path} is pressed once and sounds twice");
    }

    private void HearAnswers()
    {
        var top = DialogManager.Instance?.TopMostDialog;
        bool IsAsBefore(Call call) => call.IsThere && PlayedMap.IsHub && DialogManager.Instance?.TopMostDialog == call.Top && call.Account == Digest;
        if (m_calls.Find(call => call.Top == top) is { } last)
        {
            if (!IsAsBefore(last) || last.Before != Face)
                m_calls.Remove(last);
            else if (!last.Button.Works && !m_journey.Loop.RunUntil(() => !IsAsBefore(last) || last.Before != Face || last.Button.Works, s_patience.TotalSeconds))
                Assert.Fail($"{last.Button.Object.Path} was pressed, nothing came of it, and it is dead");
        }
        if (m_call is not { } call)
            return;
        var place = (call.Button, call.Before, call.Account);
        if (call.IsAsked || !IsAsBefore(call) || call.Before != Face)
        {
            m_answering.Add(place);
            m_again = call.Top != top ? call : m_again;
        }
        // Who has changed nothing resets nothing.
        else if (call.Button.Object.Name != "Reset" && (call.Button.Style is { Chosen: null } || m_answering.Contains(place))
            && !m_journey.Loop.RunUntil(() => !IsAsBefore(call) || call.Before != Face, 1))
        {
            Assert.Fail($"{call.Button.Object.Path} looks as if it worked, and nothing comes of a press");
        }
    }

    /// <summary>What was opened has gone: does it open again?</summary>
    private Button? TakeAgain()
    {
        if (m_again is not { } call || call.Top != m_top || !call.IsThere || !Pointers.IsAtHand(call.Button.Object))
            return null;
        m_again = null;
        return call.Button;
    }
}
