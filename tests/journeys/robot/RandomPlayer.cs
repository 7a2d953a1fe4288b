/*
 * Drives the client with mouse and key input drawn from one seeded Random, and fails the test when
 * something goes wrong. The constructor prepares an account and reaches the harbour; Play then
 * repeats Do, and goes home first whenever m_step has reached m_home. Do draws one action, which
 * tells the input what happens and steps the loop so that the game sees it, then rests and judges.
 * Presses feed m_known and m_writers, which steer later choices. Adding, dropping or reordering a
 * draw from m_random changes what a known seed plays from there on. Dispose has to follow, since
 * static hooks are replaced meanwhile.
 */
using System.Numerics;
using Zorth.Client.Meta.Tutorials;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Game;
using Zorth.Practice;
using Zorth.Rules.Tables;
using Consents = Orvex.Consents;

namespace Zorth.Journeys;

/// <summary>
/// Plays badly: presses, presses twice, drags, types, turns the wheel and leaves, wherever that leads. It has a mouse and keys and nothing else,
/// so what lies on top takes the click. All chance is the seed's, and what was done last is told with whatever fails.
/// </summary>
public sealed partial class RandomPlayer : IDisposable
{
    /// <summary>
    /// Tell drops the oldest action beyond this number, so a failure lists the last 20 at most.
    /// </summary>
    private const int Remembered = 20;

    /// <summary>Pearls.</summary>
    private const int RichFrom = 100;

    /// <summary>How long a click holds the button down, in frames of a thirtieth: something may end or come up meanwhile.</summary>
    private const int ClickFrames = 6;

    /// <summary>So many things are done between two visits to the plain harbour.</summary>
    private const int ShortestOuting = 5, LongestOuting = 16;

    private static readonly string[] s_chests = ["BOX_BATTLE", "BOX_RARE"];
    private static readonly string[] s_words = ["www", "Robin", "ahoy", "12", " ", "OWL"];
    /// <summary>
    /// Enter stands here twice, so it comes in two of eight draws. Escape has cases of its own in
    /// Do.
    /// </summary>
    private static readonly Key[] s_keys = [Key.Enter, Key.Enter, Key.Tab, Key.Space, Key.Left, Key.Right, Key.Up, Key.Down];

    private readonly int m_seed;
    private readonly Random m_random;
    private readonly Journey m_journey;
    private readonly Queue<string> m_actions = [];
    /// <summary>
    /// Presses so far, counted by KindOf rather than by object, so a dialog that is built anew
    /// keeps its count. ChoosePlace turns the count into a weight.
    /// </summary>
    private readonly Dictionary<string, int> m_known = [];

    /// <summary>What opens something to type into.</summary>
    private readonly HashSet<string> m_writers = [];
    /// <summary>
    /// Field initializers run before the constructor's body, so this and m_asked hold the hooks as
    /// they were before the body replaces them.
    /// </summary>
    private readonly Func<Uri, bool> m_browser = Device.LinkOpener;
    private readonly Func<string, IReadOnlyList<Consents.Consent>> m_asked = Consents.ListRequired;
    /// <summary>
    /// m_home starts at zero, so the first step goes home before anything else is done.
    /// </summary>
    private int m_step, m_home;

    /// <param name="isYoung">Of the third level, before whom most doors are locked; else everything is open, and something lies behind it.</param>
    public RandomPlayer(int seed, bool isYoung)
    {
        (m_seed, m_random) = (seed, new Random(seed));
        // Links count as opened without any browser coming up.
        Device.LinkOpener = _ => true;
        if (!isYoung)
            Consents.ListRequired = _ => [new Consents.Consent(Consents.PaymentServicesAct, "1", Consents.Answer.NotAnswered, [])];
        // At 30 frames a second, the ClickFrames of a click last 0.2 seconds.
        m_journey = new Journey(frameSeconds: 1 / 30f);
        Preferences.Set("orvex.terms", Orvex.TosDialog.Version);
        if (isYoung)
        {
            // The account is set up before ReachHarbour. One point above what level 3 requires
            // puts the captain just inside that level.
            var profile = m_journey.Server.Account.Get<Practice.ProfileState>();
            (profile.IsNamed, profile.Xp) = (true, StaticData.Captain.First(row => row.LevelID == 3).XPReq + 1);
            m_journey.Server.Account.Get<TutorialState>().Current = CrewTutorial;
        }
        else
        {
            ExperiencedCaptain.PrepareAccount(m_journey.Server);
            // Two days ahead, so the free dive isn't due when play begins and Dive meets the one
            // that costs something.
            m_journey.Server.Account.Get<TreasureDiveState>().NextFree = m_journey.Loop.Time.GetUtcNow().AddDays(2);
        }
        m_journey.ReachHarbour();
        if (!isYoung)
        {
            ExperiencedCaptain.GiveItems(m_journey.Server);
            // Where the law asks before each payment.
            PaymentServices.IsEnabled = true;
        }
        // A young player has a single starting point. GoToStartingPoint shuffles this array in
        // place at the start of each round.
        m_startingPoints = isYoung ? [Sleep] : [SeekCaptain, BuyShip, Talk, TalkToBlocked, Dive, ChooseMap, Sleep];
        Run(2);
    }

    /// <summary>
    /// Looked up at each use instead of being kept, and First throws if there is no session, so it
    /// needs a connected client.
    /// </summary>
    private Session Session => m_journey.Server.Realtime.Sessions.First();

    public void Dispose()
    {
        // The journey ends first, while the replaced hooks are still in place; only then do the
        // earlier ones return.
        m_journey.Dispose();
        (Device.LinkOpener, Consents.ListRequired) = (m_browser, m_asked);
    }

    public void Play(int steps)
    {
        // The counter is a field because Tell and the failure message name the step too.
        for (m_step = 1; m_step <= steps; m_step++)
        {
            try
            {
                // The upper bound of Next is exclusive, so 5 to 15 steps lie between visits. If
                // step 1 draws 7, m_home becomes 8 and steps 1 to 7 are played before the next
                // visit.
                if (m_step >= m_home)
                {
                    GoHome();
                    // A tutorial is left at once, without a draw, because GoToStartingPoint ends
                    // it; otherwise a starting point follows every second time on average.
                    if (TutorialController.IsTutorial || m_random.Next(2) == 0)
                        GoToStartingPoint();
                    m_home = m_step + m_random.Next(ShortestOuting, LongestOuting);
                }
                Do();
                SeeErrors();
            }
            catch (Exception e)
            {
                // Failed assertions land here as well, so each failure carries the seed and the
                // last actions needed to play it again.
                Assert.Fail($"Seed {m_seed}, step {m_step}: {e.Message}\nIt did:\n  {string.Join("\n  ", m_actions)}\n{e.StackTrace}");
            }
        }
    }

    private void Run(double seconds) => m_journey.Loop.Run(seconds);

    private void Tell(string action)
    {
        if (m_actions.Count == Remembered)
            m_actions.Dequeue();
        m_actions.Enqueue($"{m_step}: {action}");
    }

    private void SeeErrors()
    {
        if (m_journey.Errors.Count > 0)
            Assert.Fail(m_journey.Errors[0]);
    }

    private void Do()
    {
        Look();
        // One roll from 0 to 99, and the first case that fits wins; a failed guard lets the roll
        // fall through to a later case. A 20 with nothing passing presses free ground while a
        // field is typed into, and otherwise goes on to the cases below 46. The order of the cases
        // therefore sets how likely each one is.
        switch (m_random.Next(100))
        {
            case < 50 when Passing.Any():
                Escape();
                break;
            case < 15 when Input.TypingInto != null:
                Type(s_words[m_random.Next(s_words.Length)]);
                break;
            case < 30 when Input.TypingInto != null:
                Press(FreeGround(), 1);
                break;
            // The coin is tossed only if a writer is found. FindWriter gives none while something
            // is typed into, so this never competes with the two typing cases above.
            case < 46 when FindWriter() is { } writer && m_random.Next(2) == 0:
                Hold(Key.W, "w", () => Press(Pointers.MiddleOf(writer), 1));
                break;
            case < 46 when m_random.Next(2) == 0 && TakeAgain() is { } button:
                Press(Pointers.MiddleOf(button.Object), 1);
                break;
            case < 46:
                Press(ChoosePlace(), 1);
                break;
            case < 72:
                Press(ChoosePlace(), 2);
                break;
            case < 77:
                Press(SomePlace(), 1);
                break;
            case < 84:
                Drag(ChoosePlace(), m_random.Next(2) == 0 ? ChoosePlace() : SomePlace());
                break;
            case < 88:
                Type(s_words[m_random.Next(s_words.Length)]);
                break;
            case < 91:
                Tell("turns the wheel");
                Input.TellMouse(SomePlace());
                // From -3 to 3; zero is possible and turns nothing.
                Input.TellWheel(new Vector2(0, m_random.Next(-3, 4)));
                // Until the list stands still.
                Run(0.7);
                break;
            case < 93:
                Escape();
                break;
            case < 96:
                Strike(s_keys[m_random.Next(s_keys.Length)]);
                break;
            case < 98:
                Hold(Key.W, "w", () => Press(ChoosePlace(), 1));
                break;
            // The coin shares roll 98 between two actions: if it is lost, the roll falls to the
            // next case and the purse changes instead.
            case 98 when m_random.Next(2) == 0:
                var hours = m_random.Next(1, 12);
                Tell($"leaves the game open for {hours} hours");
                m_journey.Loop.Time.SetAhead(TimeSpan.FromHours(hours));
                break;
            case < 99:
                ChangePurse();
                break;
            default:
                var chest = s_chests[m_random.Next(s_chests.Length)];
                Tell($"gets {chest}");
                m_journey.Server.RunLocked(() => Session.Get<PlayerInventory>().Give(BaseItemRow.GetRow<BaseItemRow>(chest)!.ID));
                break;
        }
        // Pauses of different length let the next action come while something still moves as well
        // as after it has settled.
        Rest(m_random.Next(4) switch { 0 => 0.1, 1 => 0.4, 2 => 0.8, _ => 1.6 });
        Judge();
    }

    /// <summary>A rich player becomes poor without a word, so that the server refuses the next purchase; a poor one is helped.</summary>
    private void ChangePurse()
    {
        // Read before the purse is touched, since the same answer steers the amounts and the
        // message below. Exactly RichFrom still counts as poor, which agrees with the check in
        // BuyShip.
        var (wallet, isRich) = (Session.Get<Wallet>(), Has(ResourceType.Type.HC) > RichFrom);
        Tell(isRich ? "is poorer than it knows" : "gets money");
        m_journey.Server.RunLocked(() =>
        {
            // A rich purse is emptied by adding its own negative: 2500 and -2500 leave 0. A poor
            // one gets 2000 of each.
            foreach (var money in s_money)
                wallet.Add(money, isRich ? -wallet[money] : 2000);
            // Only the gain is announced. After a loss the client goes on showing the old balance,
            // and that is what leads it into a refused purchase.
            if (!isRich)
                wallet.SendBalances();
        });
        CountMoney();
    }

    /// <summary>What takes its own time isn't judged meanwhile: a map that loads, a battle that begins.</summary>
    private void Rest(double seconds)
    {
        Run(seconds);
        // The pattern also holds when there is no Bootstrap at all, so a restart is waited for
        // just like a loading map.
        if (LoadingScreen.Instance.IsAlive() || Bootstrap.Instance is not { Status: Bootstrap.State.DONE })
            m_journey.ReachHarbour(90);
        LookAtTalk();
    }

    /// <summary>
    /// Knows only what Press has learned: a kind enters m_writers once a click on it has moved the
    /// keys to another field.
    /// </summary>
    private SceneObject? FindWriter() => Input.TypingInto != null ? null : Pressables.FirstOrDefault(o => m_writers.Contains(KindOf(o)));

    /// <summary>Beside everything, if a few tries find such a place.</summary>
    private Vector2 FreeGround()
    {
        var place = SomePlace();
        // After 20 more tries the last place is taken even if something lies there. Press then
        // sees an object under it and leaves out its check for free ground.
        for (var i = 0; i < 20 && Under(place) != null; i++)
            place = SomePlace();
        return place;
    }

    private Vector2 SomePlace() => new(m_random.Next(Device.ScreenWidth), m_random.Next(Device.ScreenHeight));

    /// <summary>
    /// Climbs from the topmost object to the nearest one that takes clicks, so a label inside a
    /// button yields the button. Null means that a click there reaches nothing.
    /// </summary>
    private static SceneObject? Under(Vector2 place)
    {
        var o = Pointers.ObjectAt(place);
        while (o != null && o.Get<IPointerClick>() == null)
            o = o.Parent;
        return o;
    }

    /// <summary>What lies on top at its middle and can be pressed.</summary>
    private static IEnumerable<SceneObject> Pressables =>
        Scenes.FindAll<IPointerClick>().Cast<Component>().Select(part => part.Object).Distinct().Where(o => o.Transform is RectTransform && Under(Pointers.MiddleOf(o)) == o);

    /// <summary>Rather what wasn't pressed often.</summary>
    private Vector2 ChoosePlace()
    {
        // Each entry holds the running sum of the weights, not its own. Something pressed n times
        // weighs 1 / (1 + 2n): one new button and one pressed twice give the sums 1 and 1.2, so a
        // draw of 1.1 takes the second. NextDouble stays below 1, so the draw never exceeds the
        // last sum.
        var places = new List<(Vector2 Place, double Weight)>();
        var sum = 0.0;
        foreach (var o in Pressables)
            places.Add((Pointers.MiddleOf(o), sum += 1.0 / (1 + m_known.GetValueOrDefault(KindOf(o)) * 2)));
        var drawn = m_random.NextDouble() * sum;
        return places.Count == 0 ? SomePlace() : places.First(place => place.Weight >= drawn).Place;
    }

    /// <summary>The rows of a list are one.</summary>
    private static string KindOf(SceneObject o) => $"{o.Parent?.Parent?.Name}/{o.Parent?.Name}/{o.Name}";

    private void Press(Vector2 place, int times)
    {
        // What lies under the mouse lights up.
        Input.TellMouse(place);
        m_journey.Loop.Step();
        var under = Under(place);
        if (under != null)
            m_known[KindOf(under)] = m_known.GetValueOrDefault(KindOf(under)) + 1;
        Tell($"presses {(times == 2 ? "twice " : "")}{under?.Path ?? "nothing"} at {place.X:0}, {place.Y:0}");
        // The press is counted and told, but not carried out.
        if (IsQuitting(under))
            return;
        Aim(place, under);
        // Kept from before the click, so that afterwards it shows whether the keys were lost or
        // went to another field.
        var typing = Input.TypingInto as InputField;
        ClickAndHear(place);
        // A field that closed or no longer works may lose the keys; one that still works must keep
        // them when nothing was hit.
        if (under == null && typing is { Works: true, IsTyping: false })
            Assert.Fail($"A press on free ground takes the keys from {typing.Object.Path}");
        if (under != null && Input.TypingInto != null && Input.TypingInto != typing)
            m_writers.Add(KindOf(under));
        if (times == 1)
            return;
        // The first click may have put something else at this place, such as the button of a
        // dialog that just opened. Its button is watched during the second click, which must not
        // press it. If the same object is still there, nothing is watched.
        var next = Under(place);
        var button = next == under ? null : next?.Get<Button>();
        var isPressed = false;
        void See() => isPressed = true;
        button?.Clicked.Add(See);
        // What is opened and closed again looks as before.
        void Forget() => m_call = null;
        // Held in a local, since Forget clears m_call during the click and the handler must still
        // be taken off this button afterwards.
        var same = m_call?.Button;
        same?.Clicked.Add(Forget);
        Click(place);
        same?.Clicked.Remove(Forget);
        button?.Clicked.Remove(See);
        if (isPressed)
            Assert.Fail($"The second click presses {next!.Path}, which wasn't there at the first");
    }

    private void Click(Vector2 place)
    {
        Input.TellMouse(place);
        m_journey.Loop.Step();
        // Each change of the button gets at least one frame of its own; told within the same
        // frame, press and release could not be seen apart.
        Input.TellButton(MouseButton.Left, true);
        m_journey.Loop.Step(ClickFrames);
        Input.TellButton(MouseButton.Left, false);
        m_journey.Loop.Step();
    }

    /// <summary>As who still steers when something opens.</summary>
    private void Hold(Key key, string letter, Action open)
    {
        Tell($"holds {key}");
        Input.TellKey(key, true);
        Input.TellTyped(letter);
        m_journey.Loop.Step();
        // The only field of a screen is written into at once.
        var before = Input.TypingInto;
        LookAtTalk();
        open();
        // A field may open with what was typed there before.
        var stood = (Input.TypingInto as InputField)?.Text;
        // Ten frames of repeats, a third of a second, with the key still down while the new field
        // is open.
        for (var i = 0; i < 10; i++)
        {
            Input.TellRepeat(key);
            Input.TellTyped(letter);
            m_journey.Loop.Step();
        }
        Input.TellKey(key, false);
        m_journey.Loop.Step();
        // Fails only for a field that wasn't typed into before, whose text changed while the key
        // was held and now has the letter twice in a row. A field that reopens with "www" from
        // earlier equals stood and passes.
        if (Input.TypingInto is InputField field && field != before && field.Text != stood && field.Text.Contains(letter + letter))
            Assert.Fail($"{field.Object.Path} opens and reads \"{field.Text}\"");
    }

    /// <summary>Nobody would see what comes after the end of the game.</summary>
    private static bool IsQuitting(SceneObject? button) => button?.Name == "Ok" && IsAsked("MI_EXIT_CONFIRMATION");

    /// <summary>
    /// Only the topmost dialog counts, and the question is known by its text ID, so the language
    /// shown doesn't matter.
    /// </summary>
    private static bool IsAsked(string question) =>
        DialogManager.Instance?.TopMostDialog is ConfirmationDialog dialog && dialog.GetAllInChildren<TextLocalizer>().Exists(text => text.TextID == question);

    private void Drag(Vector2 from, Vector2 to)
    {
        Tell($"drags {Under(from)?.Path ?? "nothing"} at {from.X:0}, {from.Y:0} to {to.X:0}, {to.Y:0}");
        // Only the start matters, since that is where the button goes down.
        if (IsQuitting(Under(from)))
            return;
        Aim(from, Under(from));
        m_call = null;
        Input.TellMouse(from);
        m_journey.Loop.Step();
        Input.TellButton(MouseButton.Left, true);
        // Seven positions, both ends included: from x = 0 to 600 the mouse stands at 0, 100 and so
        // on up to 600. The first frame thus presses at the start before anything moves.
        for (var i = 0; i <= 6; i++)
        {
            Input.TellMouse(Vector2.Lerp(from, to, i / 6f));
            m_journey.Loop.Step();
        }
        Input.TellButton(MouseButton.Left, false);
        m_journey.Loop.Step(2);
    }

    private void Type(string word)
    {
        Tell($"types \"{word}\"");
        var typing = Input.TypingInto as InputField;
        // The texts of all fields before typing, to find one that changes although it doesn't have
        // the keys.
        var texts = Scenes.FindAll<InputField>().Select(field => (Field: field, field.Text)).ToList();
        foreach (var letter in word)
        {
            // Letters use the key of their name, as "w" does Key.W; digits and blanks go out with
            // Key.Space, while the typed text still carries the real character.
            var key = char.IsAsciiLetter(letter) ? Enum.Parse<Key>(letter.ToString().ToUpperInvariant()) : Key.Space;
            Input.TellKey(key, true);
            Input.TellTyped(letter.ToString());
            m_journey.Loop.Step();
            Input.TellKey(key, false);
            m_journey.Loop.Step();
        }
        // If nothing was typed into at first but something is now, the keys moved to it along the
        // way and the check is left out. Fields that have gone meanwhile don't count. Without a
        // match, Find yields a default tuple whose Field is null.
        if ((typing ?? Input.TypingInto) == typing && texts.Find(old => old.Field != typing && old.Field.IsAlive() && old.Field.Text != old.Text).Field is { } wrong)
            Assert.Fail($"{wrong.Object.Path} takes what is typed into {typing?.Object.Path ?? "nothing"}");
    }

    private void Strike(Key key)
    {
        Tell($"strikes {key}");
        // Enter and Space can answer the top dialog without the mouse, so the question about
        // leaving the game is guarded here as it is in Press.
        if (key is Key.Enter or Key.Space && IsQuitting(YesOf(DialogManager.Instance?.TopMostDialog)?.Object))
            return;
        Aim(null, null);
        Input.TellKey(key, true);
        m_journey.Loop.Step();
        Input.TellKey(key, false);
        m_journey.Loop.Step();
    }
}
