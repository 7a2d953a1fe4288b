using System.Collections;
using System.Globalization;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Items;

/// <summary>Lays out rewards with their names. They either appear one after the other, the best last, or lie under cards that the player turns.</summary>
public sealed class RewardTable : Behaviour
{
    private const float SecondsPerReward = 0.15f;

    /// <summary>The room for a reward and its name when there are so many that they lie in rows.</summary>
    private static readonly Vector2 s_rowSpace = new(400, 430);

    [Bound] private SceneObject m_items = null!;
    [Bound] private SceneObject m_resourceLabel = null!;
    [Bound] private SceneObject m_closeButton = null!;
    [Bound] private SceneObject m_card = null!;
    [Bound] private SceneObject m_nameLabel = null!;
    [Bound] private TextLocalizer m_gradeText = null!;
    [Bound] private SceneObject? m_cardTip;
    private readonly List<UnrevealedGachaReward> m_unrevealedRewards = [];
    private readonly List<(SceneObject Reward, int Rarity)> m_openRewards = [];
    private LuckyTest m_luck = new([]);
    private bool m_onCards, m_canSkipToEnd, m_isTurning;
    private int m_numberOfUnrevealedRewards;

    /// <summary>Whether the last press began before the player could see that all rewards are there, and so wasn't meant to close.</summary>
    private bool m_wasPressedEarly;

    /// <summary>Clears the table for new rewards.</summary>
    /// <param name="promise">The id of the description of what the box promises.</param>
    public void Prepare(bool onCards, string? promise)
    {
        (m_onCards, m_canSkipToEnd, m_isTurning, m_numberOfUnrevealedRewards) = (onCards, false, false, 0);
        m_luck = new LuckyTest(onCards ? LuckyTest.GetPromises(promise) : []);
        m_unrevealedRewards.Clear();
        m_openRewards.Clear();
        m_items.DestroyChildren();
        m_gradeText.Object.Active = m_closeButton.Active = false;
        m_cardTip?.Active = false;
    }

    /// <summary>Lays out the rewards and starts to show them.</summary>
    /// <param name="things">The ids of the things. The same id may occur several times, for pieces that were added to one stack.</param>
    public void Show(IEnumerable<uint> things, IReadOnlyCollection<Resource> resources)
    {
        m_canSkipToEnd = true;
        // It is shown already if the box was opened before its contents had arrived.
        m_closeButton.Active = false;
        WaitForSecondsResultsScreen.timeScale = 1;
        var counted = things.CountBy(id => id).ToList();
        var count = resources.Count + counted.Count;
        var slots = Enumerable.Range(0, count).ToList();
        slots.Shuffle();
        var next = 0;
        foreach (var resource in resources)
        {
            if (StaticData.Resources.SingleOrDefault(row => row.ResourceID == resource.type) is not { } row)
            {
                Log.Error($"No table has the resource {resource.type} that was won");
                next++;
                continue;
            }
            var label = m_resourceLabel.Copy(m_items);
            label.Active = true;
            label.Require<PriceLabel>().Prepare(resource.amount, resource.type, gain: true, largeIcon: true);
            Place(label, slots[next++], count, row.Rarity ?? 1, m_onCards, row);
        }
        foreach (var (id, number) in counted)
        {
            if (InventoryController.Instance?.Items.GetValueOrDefault(id) is not { } item || IconOf(item, number) is not { } icon)
            {
                Log.Error($"The thing {id} was won, but isn't there");
                next++;
                continue;
            }
            icon.DisableDragging();
            icon.ViewInfoFromClick();
            icon.Object.SetParent(m_items);
            icon.Object.Rect.SizeDelta = new Vector2(count < 5 ? 420 : 320);
            Place(icon.Object, slots[next++], count, item.BaseData.Rarity, m_onCards && item is not InventoryBox, item.BaseData);
        }
        if (m_luck.Grade > 0)
        {
            m_gradeText.Object.Active = true;
            m_gradeText.TextID = "MI_BOX_OPENING_GRADE_" + Math.Min(m_luck.Grade, 4).ToString(CultureInfo.InvariantCulture);
        }
        m_cardTip?.Active = m_numberOfUnrevealedRewards > 0;
        SetTakesClicks(m_numberOfUnrevealedRewards > 0);
        StartRoutine(ShowOpenOnes());
    }

    /// <summary>Lets Enter and Escape turn the cards until all are open.</summary>
    protected override void OnUpdate()
    {
        if (m_canSkipToEnd && !m_closeButton.Active && DialogManager.Instance is { } dialogs && dialogs.TopMostDialog?.Object == Object
            && (ScreenKeys.UseEnter(dialogs, Object) || ScreenKeys.UseEscape(dialogs)))
            SkipToEnd();
    }

    private IEnumerator ShowOpenOnes()
    {
        foreach (var (reward, _) in m_openRewards.OrderBy(won => won.Rarity).ToList())
        {
            reward.Active = true;
            AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
            yield return new WaitForSecondsResultsScreen(SecondsPerReward);
        }
        if (m_numberOfUnrevealedRewards == 0)
            End();
    }

    /// <summary>Sets whether the rewards take clicks. They don't while they appear by themselves, so that a hasty click goes to the dialog.</summary>
    private void SetTakesClicks(bool may) => m_items.GetOrAdd<ControlGroup>().TakesPointers = may;

    private IEnumerator TurnAll()
    {
        m_isTurning = true;
        SetTakesClicks(false);
        foreach (var card in m_unrevealedRewards.OrderBy(card => card.Rarity).ThenBy(card => card.Lucky).ToList())
        {
            card.RevealReward(false);
            yield return new WaitForSecondsResultsScreen(SecondsPerReward);
        }
        End();
    }

    private void AddName(SceneObject reward, BaseRow row)
    {
        var label = m_nameLabel.Copy(reward).Require<TextLocalizer>();
        if (row is ResourcesRow resource)
            label.SetTextAndArguments(resource.ResourceName);
        else if (row is ItemPieceRow pieces)
            PieceIcon.ShowName(label, pieces);
        else
            label.SetTextAndArguments((row as PerkItemRow)?.ItemName ?? ((BaseItemRow)row).Name);
    }

    private static BaseItemIcon? IconOf(InventoryItemBase item, int number) => item is InventoryPiece
        ? BaseItemIcon.Create(InventoryItemBase.Create(new Item { transient_id = item.TemporaryID, type = item.TypeID, stack_size = (uint)number })!)
        : BaseItemIcon.Create(item);

    private void Place(SceneObject reward, int slot, int count, int rarity, bool onCard, BaseRow row)
    {
        var at = GetCoordinates(slot, count);
        AddName(reward, row);
        if (onCard)
        {
            var card = m_card.Copy(m_items).Require<UnrevealedGachaReward>();
            card.Object.Active = true;
            card.Prepare(reward, rarity, m_luck.IsLucky(row, rarity), count > 4 ? 320 : 420);
            card.OnReveal += RewardRevealed;
            m_unrevealedRewards.Add(card);
            m_numberOfUnrevealedRewards++;
            reward = card.Object;
        }
        else
        {
            m_openRewards.Add((reward, rarity));
            reward.Active = false;
        }
        var rect = reward.Rect;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0.5f);
        rect.AnchoredPosition = at;
    }

    /// <summary>The position of the i-th reward: up to four lie in a circle, more in rows, where their names have room.</summary>
    public static Vector2 GetCoordinates(int i, int count)
    {
        if (count == 1)
            return Vector2.Zero;
        if (count > 4)
        {
            var rows = (count + 4) / 5;
            var (length, extra) = (count / rows, count % rows);
            var (row, place) = (0, i);
            while (place >= length + (row < extra ? 1 : 0))
                place -= length + (row++ < extra ? 1 : 0);
            return new Vector2((place - (length + (row < extra ? 0 : -1)) / 2f) * s_rowSpace.X, ((rows - 1) / 2f - row) * s_rowSpace.Y);
        }
        var angle = (i + 0.5f) / count * MathF.Tau;
        return new Vector2(MathF.Sin(angle) * 400, (count == 3 ? -140 : -40) - MathF.Cos(angle) * 400);
    }

    private void RewardRevealed(UnrevealedGachaReward card)
    {
        card.OnReveal -= RewardRevealed;
        if (--m_numberOfUnrevealedRewards <= 0)
            End();
    }

    /// <summary>Ends the showing: the close button appears, and the rewards take clicks.</summary>
    public void End()
    {
        SetTakesClicks(true);
        m_closeButton.Active = true;
        m_cardTip?.Active = false;
        WaitForSecondsResultsScreen.timeScale = 100;
    }

    /// <summary>Call this when a press begins that may call <see cref="SkipToEnd"/> when it ends.</summary>
    public void OnPressed() => m_wasPressedEarly = !m_closeButton.Active || !Presses.Counts(m_closeButton);

    /// <summary>Turns all cards one by one. A second call turns them at once, and a call after that sends the resources to their counters and closes the dialog.</summary>
    public void SkipToEnd()
    {
        if (!m_canSkipToEnd)
            return;
        if (!m_closeButton.Active)
        {
            if (m_isTurning || m_unrevealedRewards.Count == 0)
                WaitForSecondsResultsScreen.timeScale = 100;
            else
                StartRoutine(TurnAll());
            return;
        }
        if (m_wasPressedEarly)
            return;
        foreach (var label in m_items.GetAllInChildren<PriceLabel>())
        {
            if (label.Cost is { } won)
                EffectController.Instance?.Spawn(won.Type, CanvasCameras.ToScreen(label.Transform.Position, null), (uint)won.Value);
        }
        DialogManager.Instance?.CloseCurrent();
    }
}
