using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Meta.Achievements;
using Zorth.Client.Meta.Calendars;
using Zorth.Client.Meta.Crews;
using Zorth.Client.Meta.Hub;
using Zorth.Client.Meta.Leagues;
using Zorth.Client.Meta.Quests;
using Zorth.Client.Meta.Queues;
using Zorth.Client.Meta.Results;
using Zorth.Client.Meta.Shops;
using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Practice;
using Zorth.Rules.Tables;

namespace Zorth.Journeys;

// What holds after whatever a player does.
public sealed partial class RandomPlayer
{
    /// <summary>Presses after which somebody who only wants to leave has lost patience.</summary>
    private const int MostPressesHome = 30;

    /// <summary>They come by themselves, each in its turn.</summary>
    private static readonly Type[] s_callers =
    [
        typeof(BoxOpeningDialog), typeof(CaptainLevelUpDialog), typeof(CalendarDialog), typeof(QuestsDialog), typeof(SeasonRewardDialog), typeof(NewSeasonDialog), typeof(MapUnlockedDialog),
        typeof(SubscriptionRewardDialog), typeof(ShipRefundDialog), typeof(OfferDialogNew), typeof(IAPSaleDialog),
    ];

    /// <summary>Screens through which one sees and presses what stands in the harbour.</summary>
    private static readonly string[] s_open = ["Lobby", "Crew"];

    private static readonly ResourceType.Type[] s_money = [ResourceType.Type.HC, ResourceType.Type.SC_ITEM, ResourceType.Type.SC_CREW];

    /// <summary>For an answer.</summary>
    private static readonly TimeSpan s_patience = TimeSpan.FromSeconds(3);

    private readonly List<Dialog> m_dialogs = [], m_new = [];
    private readonly HashSet<Price> m_prices = [];
    private readonly int[] m_purse = new int[s_money.Length];
    private Dialog? m_top;
    private HubView? m_view;
    private List<object> m_layers = [];
    private bool m_isLeaving, m_isFreeGround;

    private static HubView? View => HubView.ActiveView is { IsOn: true } view ? view : null;

    /// <summary>The season's pillars only stand behind its dialog.</summary>
    private static bool IsRoom(HubView? view) => view != null && view.Object.Name != "Season";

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

    /// <summary>What opens at the pointer or below a control, for a moment.</summary>
    private static IEnumerable<object> Passing =>
        [.. Scenes.FindAll<DropDown>().Where(list => list.IsOpen), .. Scenes.FindAll<ToolTipContent>(), .. Scenes.FindAll<ChatMessageContextMenu>()];

    /// <summary>All that can be closed.</summary>
    private static List<object> Layers
    {
        get
        {
            List<object> all = [.. Passing, .. Dialogs];
            if (IsRoom(View))
                all.Add(View!);
            if (ChatUI.Instance is { SelectedTab: not null } chat)
                all.Add(chat);
            if (MatchMakingView.Instance is { IsOn: true } queue)
                all.Add(queue);
            return all;
        }
    }

    private int Has(ResourceType.Type type) => m_journey.Server.Account.Get<WalletState>().Amounts.GetValueOrDefault(type);

    private void CountMoney()
    {
        for (var i = 0; i < s_money.Length; i++)
            m_purse[i] = Has(s_money[i]);
    }

    /// <summary>What stands there before anything is done.</summary>
    private void Look()
    {
        m_dialogs.Clear();
        m_dialogs.AddRange(Dialogs);
        (m_top, m_view, m_layers, m_isFreeGround, m_call) = (DialogManager.Instance?.TopMostDialog, View, Layers, false, null);
        CountMoney();
        LookAtTalk();
        m_prices.Clear();
        // Also below the dialog that offers what is missing.
        foreach (var price in Scenes.FindAll<PriceLabel>().Concat(m_dialogs.SelectMany(dialog => dialog.Object.GetAllInChildren<PriceLabel>(true))))
        {
            if (price.Cost is { } cost)
                m_prices.Add(cost);
        }
    }

    private void Aim(Vector2? place, SceneObject? under)
    {
        if (under?.Get<Button>() is { Works: true } button)
            Expect(button);
        // A press anywhere opens a box and turns its cards.
        m_isFreeGround = place != null && under == null && m_top is not BoxOpeningDialog && (m_top != null || m_view != null && !s_open.Contains(m_view.Object.Name));
    }

    private void Judge()
    {
        if (!PlayedMap.IsHub || DialogManager.Instance is not { } manager)
            return;
        m_new.Clear();
        m_new.AddRange(Dialogs.Where(dialog => !m_dialogs.Contains(dialog)));
        if (m_top.IsAlive() && manager.TopMostDialog == m_top && m_new.Find(dialog => !s_callers.Contains(dialog.GetType())) is { } hidden)
            Assert.Fail($"{hidden.Object.Name} answers below {m_top!.Object.Name}");
        if (m_top.IsAlive() && manager.TopMostDialog == m_top && View is { } view && view != m_view)
            Assert.Fail($"{view.Object.Name} opens below {m_top!.Object.Name}");
        if (m_isFreeGround && m_new.Find(dialog => !s_callers.Contains(dialog.GetType())) is { } stray)
            Assert.Fail($"A press on free ground opens {stray.Object.Name}");
        for (var i = 0; i < s_money.Length; i++)
        {
            // Who lacks a part of a price may get that for pearls, and then gives all there is.
            if (m_purse[i] - Has(s_money[i]) is > 0 and var paid && !m_prices.Contains(new Price(s_money[i], paid))
                && !(paid == m_purse[i] && m_prices.Any(price => price.Type == s_money[i] && price.Value > paid))
                // What came meanwhile is no longer missing, and not paid for.
                && !(m_top is BuyMissingResourcesDialog && m_prices.Any(price => price.Type == ResourceType.Type.HC && price.Value > paid)))
                Assert.Fail($"{paid} {s_money[i]} went, and no such price stood there ({string.Join(", ", m_prices)})");
        }
        // What flies to its place passes over others.
        static string? FindFault() => FindBuried() ?? FindBehind() ?? FindUnclickablePrice();
        if (FindFault() is { } fault && !m_journey.Loop.RunUntil(() => FindFault() == null, 1))
            Assert.Fail(fault);
        if (ChatUI.Instance is { SelectedTab: not null } chat && !m_journey.Loop.RunUntil(() => chat.SelectedTab == null || chat.Openness > 0, 1))
            Assert.Fail("The chat takes itself for open, and nobody sees it");
        if (FindWrongTalk() != null && !m_journey.Loop.RunUntil(() => FindWrongTalk() == null, 1))
            Assert.Fail(FindWrongTalk()!);
        HearAnswers();
    }

    /// <summary>A button on top that can't be reached, because another lies over it.</summary>
    private static string? FindBuried()
    {
        var screen = new Rect(0, 0, Device.ScreenWidth, Device.ScreenHeight);
        foreach (var control in Scenes.FindAll<Control>())
        {
            // Lists can be scrolled, and what moves may pass over something.
            if (!control.Works || control.Transform is not RectTransform || control.GetInParents<ScrollView>() != null
                || control.GetInParents<Animator>() != null && control.GetInParents<Dialog>() == null)
                continue;
            var middle = Pointers.MiddleOf(control.Object);
            if (screen.Contains(middle) && Pointers.ObjectAt(middle)?.GetInParents<Control>() is { } over && over != control && ScreenOf(over.Object) == ScreenOf(control.Object)
                && over.GetInParents<Dialog>() == control.GetInParents<Dialog>() && !over.Object.IsWithin(control.Object) && !control.Object.IsWithin(over.Object))
                return $"{control.Object.Path} lies under {over.Object.Path}";
        }
        return null;
    }

    /// <summary>Something of the harbour that would take a press, though a screen lies before it.</summary>
    private static string? FindBehind()
    {
        var screen = DialogManager.Instance?.TopMostDialog?.Object ?? (View is { } view && !s_open.Contains(view.Object.Name) ? view.Object : null);
        if (screen == null)
            return null;
        for (var x = Device.ScreenWidth / 32; x < Device.ScreenWidth; x += Device.ScreenWidth / 16)
        {
            for (var y = Device.ScreenHeight / 18; y < Device.ScreenHeight; y += Device.ScreenHeight / 9)
            {
                if (Under(new Vector2(x, y)) is { Transform: not RectTransform } behind)
                    return $"{behind.Path} can be pressed through {screen.Name}";
            }
        }
        return null;
    }

    /// <summary>A price on a button that doesn't belong to it: who presses it presses nothing.</summary>
    private static string? FindUnclickablePrice()
    {
        foreach (var price in Scenes.FindAll<PriceLabel>())
        {
            if (price.GetInParents<IPointerClick>() is not Component button || Under(Pointers.MiddleOf(button.Object))?.IsWithin(button.Object) != true)
                continue;
            var middle = Pointers.MiddleOf(price.Object);
            if (Pointers.ObjectAt(middle) is { Transform: RectTransform } there && ScreenOf(there) == ScreenOf(price.Object) && Under(middle) == null)
                return $"{price.Object.Path} isn't pressed with {button.Object.Name}";
        }
        return null;
    }

    /// <summary>Whom the player blocked can't be written to, all others can.</summary>
    private string? FindWrongTalk()
    {
        if (Scenes.FindOne<PrivateChatWindow>() is not { InputField: { } line } talk || m_journey.Server.Realtime.Sessions.FirstOrDefault() is not { } session)
            return null;
        var canWrite = line.Object.ActiveInScene;
        return canWrite != session.Get<Friends>().IsBlocked(talk.MemberInfo.id) ? null : $"{talk.MemberInfo.name} is{(canWrite ? "" : "n't")} blocked, and the talk says something else";
    }

    /// <summary>What was typed there, by captain, for as long as the player stays in the harbour.</summary>
    private readonly Dictionary<uint, string> m_typed = [];

    /// <summary>Whose talk the player was about to remove, with all that was said.</summary>
    private readonly HashSet<uint> m_thrownAway = [];

    private ChatController? m_chat;
    private uint m_partner;

    /// <summary>A talk that is opened again shows what was typed and said.</summary>
    private void LookAtTalk()
    {
        if (m_chat != ChatController.Instance)
            m_typed.Clear();
        m_chat = ChatController.Instance;
        if (Scenes.FindOne<PrivateChatWindow>() is not { InputField: { } line } talk)
        {
            m_partner = 0;
            return;
        }
        var who = talk.MemberInfo;
        if (m_partner != who.id)
        {
            if (m_typed.TryGetValue(who.id, out var typed) && line.Text != typed)
                Assert.Fail($"\"{typed}\" was typed to {who.name}, and there stands \"{line.Text}\"");
            // Of who is blocked nothing is heard, and what they said before goes too.
            var said = m_thrownAway.Contains(who.id) || Session.Get<Friends>().IsBlocked(who.id) ? 0
                : Math.Min(Session.Get<Chats>().LogOf(talk.Group!.Value.Repr).Messages.Count, (int)talk.MESSAGES_PER_REQUEST);
            if (!m_journey.Loop.RunUntil(() => talk.MessageCount >= said || !talk.IsOn, 1))
                Assert.Fail($"{said} lines were said to {who.name} and back, and {talk.MessageCount} stand there");
        }
        (m_partner, m_typed[who.id]) = (who.id, line.Text);
        if (!IsAsked("MI_CONFIRM_REMOVE_CONVERSATION"))
            return;
        m_thrownAway.Add(who.id);
        m_typed.Remove(who.id);
    }

    /// <summary>The part of its canvas that it stands on.</summary>
    private static SceneObject ScreenOf(SceneObject o)
    {
        while (o.Parent is { } above && above.Get<Canvas>() == null)
            o = above;
        return o;
    }

    private long Digest => Bookkeeper.Digest(m_journey.Server.Account);

    /// <summary>By Escape; where that doesn't lead on, by what can be pressed on top: first what closes things, then what wasn't tried yet.</summary>
    private void GoHome()
    {
        var walls = new HashSet<(Behaviour?, int)>();
        var pressed = new Dictionary<SceneObject, int>();
        for (var presses = 0; !IsHome; presses++)
        {
            if (presses == MostPressesHome)
                Assert.Fail($"There is no way back to the harbour from {DialogManager.Instance?.TopMostDialog?.Object.Name ?? ScreenKeys.Top?.Object.Path}"
                    + $"; there is {string.Join(", ", Pressables.Select(KindOf))}");
            EndBattle();
            Look();
            // Who leaves is asked whether that is meant.
            if (m_top is ConfirmationDialog && m_isLeaving && YesOf(m_top) is { Works: true } yes && !IsQuitting(yes.Object))
            {
                m_isLeaving = false;
                Press(Pointers.MiddleOf(yes.Object), 1);
                Rest(0.7);
                continue;
            }
            var here = (ScreenKeys.Top, m_layers.Count);
            if (!walls.Contains(here))
            {
                var count = m_layers.Count;
                Escape();
                m_isLeaving = Layers.Count > count;
                if (!PlayedMap.IsHub || Layers.Count >= count)
                    walls.Add(here);
                continue;
            }
            var way = Pressables.Where(o => !IsQuitting(o)).OrderBy(o => Closes(o) ? pressed.GetValueOrDefault(o) : pressed.GetValueOrDefault(o) * 3 + 2).FirstOrDefault();
            if (way != null)
                pressed[way] = pressed.GetValueOrDefault(way) + 1;
            Press(way == null ? SomePlace() : Pointers.MiddleOf(way), 1);
            Rest(0.7);
            m_isLeaving = way != null && Closes(way) && Layers.Count > m_layers.Count;
            // What didn't lead on before may do so now: the first Escape turns a chest's cards, the second closes it.
            walls.Remove(here);
        }
        Tell("is at home");
    }

    /// <summary>It closes one thing: the one on top.</summary>
    private void Escape()
    {
        // Who writes leaves the line first.
        var passing = Input.TypingInto == null ? Passing.ToList() : [];
        Strike(Key.Escape);
        Rest(0.5);
        if (!PlayedMap.IsHub)
            return;
        var closed = m_layers.Except(Layers).ToList();
        static string NameOf(object thing) => thing.GetType().Name;
        if (closed.Count > 1)
            Assert.Fail($"One Escape closes {string.Join(" and ", closed.Select(NameOf))}");
        if (passing.Count > 0 && !closed.Exists(passing.Contains))
            Assert.Fail($"Escape leaves {NameOf(passing[0])} open{(closed.Count > 0 ? $" and closes {NameOf(closed[0])}" : "")}");
        if (closed is [Dialog dialog] && dialog != m_top || closed is [HubView] && m_top != null)
            Assert.Fail($"Escape closes {NameOf(closed[0])} below {m_top!.Object.Name}");
    }

    /// <summary>Nobody has the time to sail it to its end.</summary>
    private void EndBattle()
    {
        if (Session.Map is not BattleMap { Match: { } match } battle || ArenaController.Instance is not { IsBattleState: true })
            return;
        Tell("wins the battle");
        m_journey.Server.RunLocked(() =>
        {
            foreach (var enemy in match.Fighters.Where(fighter => fighter.Team != battle.Player.Team).ToList())
                match.Damage(enemy, null, null, enemy.MaxHealth * 10);
        });
        m_journey.Loop.RunUntil(() => Scenes.FindOne<ArenaResultsUI>() != null, 20);
    }

    private static Button? YesOf(Dialog? question) => question?.Object.GetAllInChildren<Button>().Find(button => button.Object.Name == "Ok");

    private static bool Closes(SceneObject o) => o.Name is "Close" or "Back" or "Ok" or "Leave" or "Exit" || o.Get<Button>()?.Style?.Name == "sun";

    private static bool IsHome => PlayedMap.IsHub && DialogManager.Instance is { DialogsInStack: 0 } && ScreenKeys.Top is HubGameExitButton or null && View == null;
}
