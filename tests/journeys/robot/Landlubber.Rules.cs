/*
 * Holds the rules that the random player checks around his presses, and the way he finds back to
 * the harbour. Look stores what is there beforehand: dialogs, view, layers, money and prices. Aim
 * adds what the press is about to hit, and Judge compares the present state with both and fails
 * the test at the first broken rule, so Look has to come before the other two. GoHome repeats Look
 * before each attempt, because it tells success from failure by whether the number of layers fell.
 */
using System.Numerics;
using Zorth.Battle;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Meta;
using Zorth.Practice;
using Zorth.Social;
using Zorth.Startup;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Journeys;

// What holds after whatever a player does.
public sealed partial class Landlubber
{
    /// <summary>Presses after which somebody who only wants to leave has lost patience.</summary>
    private const int MostPressesHome = 30;

    /// <summary>They come by themselves, each in its turn.</summary>
    private static readonly Type[] s_callers =
    [
        typeof(BoxOpeningDialog), typeof(CaptainLevelUpDialog), typeof(CalendarDialog), typeof(QuestsDialog), typeof(SeasonRewardDialog), typeof(NewSeasonDialog), typeof(MapUnlockedDialog),
        typeof(SubscriptionRewardDialog), typeof(ShipRefundDialog), typeof(OfferDialogNew),
    ];

    /// <summary>
    /// m_purse keeps its amounts in this same order, so the two are read with one index.
    /// </summary>
    private static readonly ResourceType.Type[] s_money = [ResourceType.Type.HC, ResourceType.Type.SC_ITEM, ResourceType.Type.SC_CREW];

    /// <summary>For an answer.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(3);

    /// <summary>
    /// Outlives a single step, since an answer may take seconds. It is replaced when another
    /// working button is aimed at, and dropped by FindDead once its screen has changed.
    /// </summary>
    private (Button Button, Dialog? Top, DateTimeOffset At, long Account)? m_pressed;
    private readonly List<Dialog> m_dialogs = [], m_new = [];
    private readonly HashSet<Price> m_prices = [];
    private readonly int[] m_purse = new int[s_money.Length];
    private Dialog? m_top;
    private HubView? m_view;
    private int m_layers;
    private bool m_isLeaving, m_isFreeGround;

    private static HubView? View => HubView.ActiveView is { IsOn: true } view ? view : null;

    /// <summary>The season's pillars only stand behind its dialog.</summary>
    private static bool IsRoom(HubView? view) => view != null && view.Object.Name != "Season";

    /// <summary>
    /// The callback takes each dialog and answers false, so that the search doesn't stop at the
    /// first. Without a manager the list is empty.
    /// </summary>
    private static IEnumerable<Dialog> Dialogs
    {
        get
        {
            var all = new List<Dialog>();
            DialogManager.Instance?.FindDialog(dialog =>
            {
                all.Add(dialog);
                return false;
            });
            return all;
        }
    }

    /// <summary>
    /// Two dialogs over a room with the chat open make 4. The season's view isn't counted, as its
    /// dialog already is.
    /// </summary>
    private static int Layers => Dialogs.Count() + (IsRoom(View) ? 1 : 0) + (ChatUI.Instance?.SelectedTab != null ? 1 : 0) + Scenes.FindAll<DropDown>().Count(list => list.IsOpen)
        + (MatchMakingView.Instance is { IsOn: true } ? 1 : 0);

    /// <summary>
    /// Read from the server's account and not from what the client shows; a type that isn't listed
    /// there counts as 0.
    /// </summary>
    private int Has(ResourceType.Type type) => m_journey.Server.Account.Get<Purse>().Amounts.GetValueOrDefault(type);

    private void CountMoney()
    {
        for (var i = 0; i < s_money.Length; i++)
            m_purse[i] = Has(s_money[i]);
    }

    /// <summary>What stands there before anything is done.</summary>
    private void Look()
    {
        // m_pressed is left alone here: the last button may still owe its answer.
        m_dialogs.Clear();
        m_dialogs.AddRange(Dialogs);
        (m_top, m_view, m_layers, m_isFreeGround) = (DialogManager.Instance?.TopMostDialog, View, Layers, false);
        CountMoney();
        m_prices.Clear();
        foreach (var price in Scenes.FindAll<PriceLabel>())
        {
            if (price.Cost is { } cost)
                m_prices.Add(cost);
        }
    }

    /// <summary>
    /// Free ground is a place with nothing to press under it, while a dialog or a view other than
    /// Lobby and Crew is up. The digest is taken now, before the press can change the account.
    /// </summary>
    private void Aim(Vector2? place, SceneObject? under)
    {
        if (under?.Get<Button>() is { Works: true } button)
            m_pressed = (button, m_top, m_journey.Loop.Time.GetUtcNow(), Digest);
        m_isFreeGround = place != null && under == null && (m_top != null || m_view is { Object.Name: not ("Lobby" or "Crew") });
    }

    private void Judge()
    {
        if (!PlayedMap.IsHub || DialogManager.Instance is not { } manager)
            return;
        m_new.Clear();
        m_new.AddRange(Dialogs.Where(dialog => !m_dialogs.Contains(dialog)));
        // A new dialog is wrong only if the old top one is still on top, for then it must have
        // opened underneath. The callers are excused, since they come without a press.
        if (m_top.IsAlive() && manager.TopMostDialog == m_top && m_new.Find(dialog => !s_callers.Contains(dialog.GetType())) is { } hidden)
            Assert.Fail($"{hidden.Object.Name} answers below {m_top!.Object.Name}");
        if (m_top.IsAlive() && manager.TopMostDialog == m_top && View is { } view && view != m_view)
            Assert.Fail($"{view.Object.Name} opens below {m_top!.Object.Name}");
        if (m_isFreeGround && m_new.Find(dialog => !s_callers.Contains(dialog.GetType())) is { } stray)
            Assert.Fail($"A press on free ground opens {stray.Object.Name}");
        for (var i = 0; i < s_money.Length; i++)
        {
            // With 500 before and 380 now, 120 are paid, and a label of that type must have shown
            // exactly 120. Gains come out negative and are passed over. The set has to find a
            // price by its type and amount, not by the object.
            if (m_purse[i] - Has(s_money[i]) is > 0 and var paid && !m_prices.Contains(new Price(s_money[i], paid)))
                Assert.Fail($"{paid} {s_money[i]} went, and no such price stood there ({string.Join(", ", m_prices)})");
        }
        if (FindBuried() is { } buried)
            Assert.Fail(buried);
        if (FindDead() is { } dead)
            Assert.Fail($"{dead.Object.Path} was pressed, nothing came of it, and it is dead");
    }

    /// <summary>A button on top that can't be reached, because another lies over it.</summary>
    private static string? FindBuried()
    {
        // Tests the middle of each working control: whatever takes the pointer there must belong
        // to it. Only a control in the same dialog and the same part of the canvas counts as a
        // fault, because another dialog on top covers things rightly, and nested controls share
        // their place.
        var screen = new Rect(0, 0, Device.ScreenWidth, Device.ScreenHeight);
        foreach (var control in Scenes.FindAll<Control>())
        {
            // Lists can be scrolled, and what moves may pass over something.
            if (!control.Works || control.Transform is not RectTransform || control.GetInParents<ScrollView>() != null
                || control.GetInParents<Animator>() != null && control.GetInParents<Dialog>() == null)
                continue;
            var middle = MiddleOf(control.Object);
            if (screen.Contains(middle) && Pointers.ObjectAt(middle)?.GetInParents<Control>() is { } over && over != control && ScreenOf(over) == ScreenOf(control)
                && over.GetInParents<Dialog>() == control.GetInParents<Dialog>() && !IsWithin(over.Object, control.Object) && !IsWithin(control.Object, over.Object))
                return $"{control.Object.Path} lies under {over.Object.Path}";
        }
        return null;
    }

    /// <summary>The part of its canvas that it stands on.</summary>
    private static SceneObject ScreenOf(Control control)
    {
        // Climbs until the parent carries a Canvas: for Canvas/Shop/Row/Buy that is Shop. With no
        // canvas above, it ends at the root.
        var o = control.Object;
        while (o.Parent is { } above && above.Get<Canvas>() == null)
            o = above;
        return o;
    }

    /// <summary>
    /// An object is within itself. The climb stops at the one looked for, or runs out at null,
    /// which means no.
    /// </summary>
    private static bool IsWithin(SceneObject? o, SceneObject above)
    {
        while (o != null && o != above)
            o = o.Parent;
        return o != null;
    }

    /// <summary>A button that worked until it was pressed. Its screen is still there, and the account is as it was.</summary>
    private Button? FindDead()
    {
        if (m_pressed is not { } press || press.Top != DialogManager.Instance?.TopMostDialog || !press.Button.IsAlive() || !press.Button.IsOn)
        {
            m_pressed = null;
            return null;
        }
        // Pressed at second 10, a button is not reported at 12, but is at 13 if it still doesn't
        // work and the account has the same digest. Until then m_pressed stays, so that a later
        // call can decide.
        return press.Button.Works || m_journey.Loop.Time.GetUtcNow() - press.At < s_patience || press.Account != Digest ? null : press.Button;
    }

    private long Digest => Bookkeeper.Digest(m_journey.Server.Account);

    /// <summary>By Escape; where that doesn't lead on, by what can be pressed on top: first what closes things, then what wasn't tried yet.</summary>
    private void GoHome()
    {
        // Places where Escape didn't lead on, known by the top key handler and the number of
        // layers, so that it isn't struck there again and again.
        var walls = new HashSet<(Behaviour?, int)>();
        var pressed = new Dictionary<SceneObject, int>();
        for (var presses = 0; !IsHome; presses++)
        {
            if (presses == MostPressesHome)
                Assert.Fail($"There is no way back to the harbour from {DialogManager.Instance?.TopMostDialog?.Object.Name ?? ScreenKeys.Top?.Object.Path}");
            // The battle is ended first, so that Look already sees what follows it.
            EndBattle();
            Look();
            // Who leaves is asked whether that is meant.
            if (m_top is ConfirmationDialog && m_isLeaving && YesOf(m_top) is { Works: true } yes && !IsQuitting(yes.Object))
            {
                // One attempt to leave earns one yes. A question that comes up for another reason
                // is treated like any other screen.
                m_isLeaving = false;
                Press(MiddleOf(yes.Object), 1);
                Rest(0.7);
                continue;
            }
            var here = (ScreenKeys.Top, m_layers);
            if (!walls.Contains(here))
            {
                Strike(Key.Escape);
                Rest(0.5);
                m_isLeaving = Layers > m_layers;
                // With 3 layers before, 3 or more afterwards mean a wall, 2 is right, and 1 fails,
                // since one Escape then closed two things. Outside the harbour it is a wall
                // whatever the count.
                if (!PlayedMap.IsHub || Layers >= m_layers)
                    walls.Add(here);
                else if (Layers < m_layers - 1)
                    Assert.Fail($"One Escape closes {m_layers - Layers} things");
                continue;
            }
            // The lowest number goes first: what closes things has 0, 3, 6 after none, one and two
            // presses, the rest 2, 5, 8. So each closing button is tried once, then each other
            // one, then the closing ones again.
            var way = Pressables.Where(o => !IsQuitting(o)).OrderBy(o => pressed.GetValueOrDefault(o) * 3 + (Closes(o) ? 0 : 2)).FirstOrDefault();
            if (way != null)
                pressed[way] = pressed.GetValueOrDefault(way) + 1;
            Press(way == null ? SomePlace() : MiddleOf(way), 1);
            Rest(0.7);
            // More layers after a closing button suggest a question has come up, which the next
            // round may answer with yes.
            m_isLeaving = way != null && Closes(way) && Layers > m_layers;
            // What didn't lead on before may do so now: the first Escape turns a chest's cards, the second closes it.
            walls.Remove(here);
        }
        Tell("is at home");
    }

    /// <summary>Nobody has the time to sail it to its end.</summary>
    private void EndBattle()
    {
        if (Session.Map is not BattleMap { Match: { } match } battle || ArenaController.Instance is not { IsBattleState: true })
            return;
        Tell("wins the battle");
        // The blows are dealt inside the server's Do, on a list made beforehand, so that sinking
        // ships can't disturb the enumeration. The results are then awaited for up to 20 seconds.
        m_journey.Server.Do(() =>
        {
            foreach (var enemy in match.Fighters.Where(fighter => fighter.Team != battle.Player.Team).ToList())
                match.Damage(enemy, null, null, enemy.MaxHealth * 10);
        });
        m_journey.Loop.RunUntil(() => Scenes.FindOne<ArenaResultsUI>() != null, 20);
    }

    private static Button? YesOf(Dialog? question) => question?.Object.GetAllInChildren<Button>().Find(button => button.Object.Name == "Ok");

    private static bool Closes(SceneObject o) => o.Name is "Close" or "Back" or "Ok" or "Leave" || o.Get<Button>()?.Style?.Name == "sun";

    /// <summary>
    /// All four must hold. Any view that is on counts against it, even the season's, which Layers
    /// leaves out, and without a DialogManager nobody is at home.
    /// </summary>
    private static bool IsHome => PlayedMap.IsHub && DialogManager.Instance is { DialogsInStack: 0 } && ScreenKeys.Top is HubGameExitButton or null && View == null;
}
