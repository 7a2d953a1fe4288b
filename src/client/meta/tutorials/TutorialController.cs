using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Trigger = Zorth.Rules.Tables.TutorialRow.Trigger;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Meta.Tutorials;

/// <summary>
/// Runs the harbour's tutorials: starts those that the server sends, tells them what the player does, and shows the dimming, the speech bubbles and the
/// arrow. While one is running, <see cref="Account.IsInTutorial"/> keeps other dialogs from opening by themselves.
/// </summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class TutorialController : SingletonBehaviour<TutorialController>
{
    private const uint SkinTutorial = 200006;

    /// <summary>The key for the ship that was active before the tutorial about skins has changed it. Stored until that one is active again.</summary>
    private const string PreviousShipKey = "lesson.ship-before";

    /// <summary>The path of the shipyard's page for skins, where the tutorial about them ends.</summary>
    private const string SkinPage = "Hub/Views/Shipyard/Paints";

    /// <summary>Seconds for which the highlighted element may be invisible before the tutorial goes elsewhere or ends.</summary>
    private const double MaxLostSeconds = 0.7;

    /// <summary>The path of the harbour's top bar, which can't be used during a tutorial.</summary>
    [Bound] private string m_topBar = "Hub/Harbour/TopRight";
    [Bound] private SceneObject m_arrow = null!;
    [Bound] private SceneObject m_light = null!;
    [Bound] private SceneObject m_iconAnimation = null!;
    [Bound] private SceneObject m_dimming = null!;

    /// <summary>The speech bubbles, in the order of <see cref="TutorialRow.BubbleType"/>.</summary>
    [Bound] private TutorialNarrator[] m_bubbles = [];

    /// <summary>Takes clicks anywhere on the screen, when the player only has to read a text.</summary>
    [Bound] private SceneObject m_anywhere = null!;
    private readonly Dictionary<uint, Tutorial> m_tutorials = [];
    private readonly List<Tutorial> m_inOrder = [];
    private bool m_showsDimming, m_waitsForClick;
    private int m_bubble = -1;
    private double? m_lostSince;

    /// <summary>How far the arrow's animation moves it, as a share of its height.</summary>
    private const float ArrowMovement = 0.2f;

    /// <summary>How far a speech bubble moves if it would cover the highlighted element: first down, then up.</summary>
    private static readonly float[] s_shifts = [-320, 830];

    private float m_home;

    public static bool IsTutorial => Instance is { m_tutorials.Count: > 0 };

    internal SceneObject ArrowTemplate => m_arrow;

    internal SceneObject LightTemplate => m_light;

    internal SceneObject IconAnimationTemplate => m_iconAnimation;

    /// <summary>The tutorial that is shown. Others wait until it has ended.</summary>
    public Tutorial? Front => m_inOrder.FirstOrDefault();

    internal bool IsFront(Tutorial tutorial) => Front == tutorial;

    private static bool IsMapShown => InstanceController.Instance is { ShowMapReceived: true };

    protected override void OnCreate()
    {
        base.OnCreate();
        m_home = m_bubbles.FirstOrDefault()?.Object.Rect.AnchoredPosition.Y ?? 0;
        Account.Current.IsInTutorial = false;
        this.Listen<QuestState>(OnQuestState);
        this.Listen<NewQuest>(message => Load(message.quest));
        this.Listen<QuestStepComplete>(message => m_tutorials.GetValueOrDefault(message.quest_id)?.OnStepComplete());
        this.Listen<QuestComplete>(message => m_tutorials.GetValueOrDefault(message.quest_id)?.OnQuestComplete());
        this.Listen<RemoveQuest>(message => m_tutorials.GetValueOrDefault(message.quest_id)?.EndTutorial());
        this.Listen<ShowMap>(_ => Each(tutorial => tutorial.EvaluateStep("scene initialization")));
        // The tutorial may have ended without this, together with the game.
        this.Listen<ShowMap>(_ => StartRoutine(RestoreShipAfterTutorial()));
        this.Listen<AddInventory>(_ => OnEnter(Trigger.ADD_INVENTORY));
        this.Listen<OpenResult>(_ => OnEnter(Trigger.OPEN_BOX));
        this.Listen<UpdateInventory>(_ => OnEnter(Trigger.LEVEL_UP_ITEM));
        this.Listen<SalvageItemResult>(_ => OnEnter(Trigger.SCRAP_ITEM));
        this.Listen(Account.Current.OnEntered, OnEnter);
        this.Listen(HubView.OnHubVisibilityChanged, HubVisibilityChanged);
        this.Listen(CrewTalents.OnTalentsChanged, () => OnEnter(Trigger.PICK_TALENT));
        this.Listen(ItemInfoDialog.OnOpen, () => OnEnter(Trigger.ENTER_ITEM_INFO));
        this.Listen(ItemInfoDialog.OnClose, () => OnEnter(Trigger.EXIT_ITEM_INFO));
        this.Listen(ScrapItemDialog.OnOpen, () => OnEnter(Trigger.ENTER_SCRAP_ITEM));
        this.Listen(BoxInfoDialog.OnOpen, () => OnEnter(Trigger.ENTER_BOX_INFO));
        this.Listen(Draggable.OnDragBegin, icon => Each(tutorial => tutorial.OnDragBegin(icon)));
        this.Listen(Draggable.OnDragEnd, OnDragEnd);
    }

    protected override void OnDestroy()
    {
        Account.Current.IsInTutorial = false;
        base.OnDestroy();
    }

    /// <summary>Calls a function for all tutorials. They may end during that.</summary>
    private void Each(Action<Tutorial> action)
    {
        foreach (var tutorial in m_inOrder.ToArray())
            action(tutorial);
    }

    private void OnQuestState(QuestState message)
    {
        foreach (var quest in message.quests.Where(quest => quest.category == Data.QuestCategory.Category.TUTORIAL).ToArray())
        {
            if (m_tutorials.TryGetValue(quest.quest_id, out var existing))
            {
                if (existing.IsDebugCompleted)
                    existing.EndTutorial();
            }
            else if (quest.state is Quest.State.NEW or Quest.State.IN_PROGRESS)
            {
                Load(quest);
            }
            else if (quest.state == Quest.State.COMPLETE)
            {
                Claim(quest.quest_id);
            }
        }
    }

    private void Load(Quest? quest)
    {
        if (quest?.category != Data.QuestCategory.Category.TUTORIAL || m_tutorials.ContainsKey(quest.quest_id))
            return;
        var tutorial = new Tutorial(this, quest);
        if (tutorial.HasSteps)
        {
            m_tutorials[quest.quest_id] = tutorial;
            m_inOrder.Add(tutorial);
            Account.Current.IsInTutorial = true;
            if (IsMapShown)
                tutorial.EvaluateStep("new tutorial quest");
        }
        if (quest.quest_type_id == SkinTutorial)
        {
            ShipSkinsUtils.IsSkinTutorialActive = true;
            ActivateFirstShip();
        }
    }

    /// <summary>Makes the first ship the active one, for the tutorial about skins, which gives a skin for that ship.</summary>
    private static void ActivateFirstShip()
    {
        if (InventoryController.Instance is not { ActiveShip: > 0 } inventory)
            return;
        ZorthPrefs.SetInt(PreviousShipKey, inventory.ActiveShip);
        ZorthPrefs.Save();
        inventory.ChooseShip(0);
    }

    private bool HasSkinTutorial => m_inOrder.Exists(tutorial => tutorial.QuestTypeId == SkinTutorial);

    /// <summary>Restores the ship once the tutorial is over and the player has left the page for the active ship's skins, which would change before their eyes.</summary>
    private IEnumerator RestoreShipAfterTutorial()
    {
        yield return Wait.Until(() => !IsVisible(Tutorial.FindTransform(SkinPage)));
        if (!HasSkinTutorial)
            RestoreShip();
    }

    /// <summary>Makes the ship from before the tutorial the active one again, unless the player has chosen another one meanwhile.</summary>
    private static void RestoreShip()
    {
        if (ZorthPrefs.GetInt(PreviousShipKey) is not (> 0 and var ship))
            return;
        ZorthPrefs.DeleteKey(PreviousShipKey);
        ZorthPrefs.Save();
        if (InventoryController.Instance is { ActiveShip: 0 } inventory && inventory.GetShip(ship) != null)
            inventory.ChooseShip(ship);
    }

    internal void Claim(uint quest) => RealtimeConnection.Send(new ClaimQuestReward { quest_id = quest });

    internal void AskToComplete(uint quest) => RealtimeConnection.Send(new DebugCompleteQuest { quest_id = quest });

    /// <summary>Tells the tutorials that the player has opened a screen or done something.</summary>
    public void OnEnter(Trigger trigger)
    {
        // The tutorial about skins needs its ship only in the shipyard: the player goes to battle in their own.
        if (trigger is Trigger.ENTER_BATTLE_MENU or Trigger.ENTER_MATCHMAKING)
            RestoreShip();
        else if (trigger == Trigger.ENTER_SHIPYARD && HasSkinTutorial)
            ActivateFirstShip();
        Each(tutorial => tutorial.OnTrigger(trigger));
    }

    public void HubVisibilityChanged(bool visible)
    {
        if (visible)
            OnEnter(Trigger.ENTER_HUB);
    }

    public void OnScreenClicked() => OnEnter(Trigger.SCREEN_CLICKED);

    /// <summary>The item is fitted, whether the player has dropped it on the ship or into a slot.</summary>
    private void OnDragEnd(Draggable icon)
    {
        Each(tutorial => tutorial.OnDragEnd(icon));
        if (icon.Get<BaseItemIcon>() is { Item.Context: >= 0 })
            OnEnter(Trigger.FIT_ITEM);
    }

    internal void Show(TutorialRow row)
    {
        BlockTopBar(true);
        SetDimming(row.NoDimming != true);
        SetBubble((int)(row.Bubble ?? TutorialRow.BubbleType.None), row.Text ?? "");
        m_waitsForClick = row.ExitCondition == Trigger.SCREEN_CLICKED;
        Refresh();
    }

    /// <summary>Shows a text in one of the speech bubbles.</summary>
    /// <param name="index">The index of the bubble; -1 for none.</param>
    /// <param name="textId">The id of the text; empty for no bubble.</param>
    public void SetBubble(int index, string textId)
    {
        m_bubble = textId.Length > 0 ? index : -1;
        for (var i = 0; i < m_bubbles.Length; i++)
            m_bubbles[i].Object.Active = i == m_bubble;
        if (m_bubble >= 0 && m_bubble < m_bubbles.Length)
        {
            m_bubbles[m_bubble].SetText(textId);
            m_bubbles[m_bubble].Object.Rect.AnchoredPosition = m_bubbles[m_bubble].Object.Rect.AnchoredPosition with { Y = m_home };
        }
    }

    /// <summary>Moves the speech bubble if it covers the highlighted element or its arrow.</summary>
    private void MoveBubbleAside()
    {
        var shown = Front?.CurrentlyActive.FirstOrDefault()?.Root ?? (DialogManager.Instance?.TopMostDialog as BoxOpeningDialog)?.Box;
        if (m_bubble < 0 || m_bubble >= m_bubbles.Length)
            return;
        var bubble = m_bubbles[m_bubble].Object.Rect;
        if (shown == null || !IsVisible(shown))
        {
            // The element is gone: the bubble returns to its place.
            bubble.AnchoredPosition = bubble.AnchoredPosition with { Y = m_home };
            return;
        }
        var arrow = Front?.CurrentlyActive.FirstOrDefault()?.Arrow;
        for (var i = 0; i < s_shifts.Length && (Covers(bubble, shown.Rect) || arrow.IsAlive() && Covers(bubble, arrow!.Rect, ArrowMovement)); i++)
            bubble.AnchoredPosition = bubble.AnchoredPosition with { Y = m_home + s_shifts[i] };
    }

    /// <param name="more">How much higher the second one counts at its top and bottom, as a share of its height.</param>
    private static bool Covers(RectTransform a, RectTransform b, float more = 0)
    {
        Span<Vector3> one = stackalloc Vector3[4], other = stackalloc Vector3[4];
        a.WorldCorners(one);
        b.WorldCorners(other);
        more *= other[2].Y - other[0].Y;
        return one[0].X < other[2].X && other[0].X < one[2].X && one[0].Y < other[2].Y + more && other[0].Y - more < one[2].Y;
    }

    public void SetDimming(bool show) => m_showsDimming = show;

    public void BlockTopBar(bool block) => Tutorial.FindTransform(m_topBar)?.GetOrAdd<ControlGroup>().TakesPointers = !block;

    /// <summary>Ends the current tutorial for good, because the player wants to skip it.</summary>
    public void Leave()
    {
        if (Front is not { } tutorial)
            return;
        Claim(tutorial.QuestId);
        tutorial.EndTutorial();
    }

    public void RemoveTutorial(uint quest)
    {
        if (!m_tutorials.Remove(quest, out var tutorial))
            return;
        var wasFront = IsFront(tutorial);
        m_inOrder.Remove(tutorial);
        StartRoutine(RestoreShipAfterTutorial());
        Account.Current.IsInTutorial = m_tutorials.Count > 0;
        if (!wasFront)
            return;
        SetBubble(-1, "");
        SetDimming(false);
        BlockTopBar(false);
        m_waitsForClick = false;
        Refresh();
        Front?.EvaluateStep("end of the previous tutorial");
    }

    /// <summary>Whether something else covers the tutorial, such as a dialog that doesn't contain the highlighted element.</summary>
    private bool IsElsewhere(SceneObject? shown)
    {
        if (LoadingScreen.Instance.IsAlive() || Account.Current.IsQueueing)
            return true;
        if (DialogManager.Instance?.TopMostDialog is not { } dialog || dialog is BoxOpeningDialog && Front?.Row.ExitCondition == Trigger.OPEN_BOX)
            return false;
        return shown?.IsWithin(dialog.Object) != true;
    }

    private static bool IsVisible(SceneObject? thing) => thing.IsAlive() && thing.ActiveInScene;

    private void Refresh()
    {
        var shown = Front?.CurrentlyActive.FirstOrDefault()?.Root;
        var isGone = shown != null && !m_waitsForClick && !IsVisible(shown);
        var covered = Front == null || IsElsewhere(IsVisible(shown) ? shown : null) || isGone;
        m_dimming.Active = m_showsDimming && !covered;
        m_anywhere.Active = m_waitsForClick && !covered;
        for (var i = 0; i < m_bubbles.Length; i++)
            m_bubbles[i].Object.Active = i == m_bubble && !covered;
        foreach (var entry in Front?.CurrentlyActive ?? [])
        {
            if (entry.Canvas.IsAlive())
                entry.Canvas.IsLifted = !covered;
            if (entry.Arrow.IsAlive())
                entry.Arrow!.Active = !covered;
            if (entry.Light.IsAlive())
                entry.Light.Active = !covered;
        }
    }

    protected override void OnLateUpdate()
    {
        Refresh();
        MoveBubbleAside();
        FollowPlayer();
    }

    /// <summary>If the highlighted element isn't visible any more, goes on at another row whose element is. If there is none, ends the tutorial.</summary>
    private void FollowPlayer()
    {
        // If the player only has to read a text, no element is needed.
        var isLost = !m_waitsForClick && Front is { IsWaiting: false } tutorial && tutorial.CurrentlyActive.FirstOrDefault()?.Root is { } shown && !IsVisible(shown) && !IsElsewhere(null);
        m_lostSince = isLost ? m_lostSince ?? GameTime.Time : null;
        if (!isLost || GameTime.Time - m_lostSince < MaxLostSeconds || Front!.GoToWhatIsSeen())
            return;
        Log.Info("A tutorial has nothing left to point at, and ends");
        Front.EndTutorial();
    }
}
