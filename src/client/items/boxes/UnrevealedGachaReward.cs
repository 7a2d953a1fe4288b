/*
 * Keeps a reward hidden under a card until a tap, a swipe or a caller turns it. Prepare puts the
 * reward under the card and loads the back and the glow for its rarity. RevealReward then shows it
 * once, however many pointer events arrive, and raises OnReveal with the card. Lucky and
 * m_revealed are kept in fields, so OnEnable can hand them to the animator again each time the
 * card is enabled.
 */
using Zorth.Client.Audio;
using Zorth.Engine;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Items;

/// <summary>A reward under a card that the player turns with a tap or a swipe.</summary>
public sealed class UnrevealedGachaReward : Behaviour, IPointerPress, IPointerRelease, IPointerLeave
{
    public delegate void Reveal(UnrevealedGachaReward card);

    [Bound] private SceneObject m_rewardRoot = null!;
    [Bound] private Image m_button = null!;
    [Bound] private SceneObject m_glow = null!;
    [Bound] private Animator m_animator = null!;
    private bool m_revealed;

    public event Reveal? OnReveal;

    public int Rarity { get; private set; } = 1;

    public bool Lucky { get; private set; }

    public void Prepare(SceneObject reward, int rarity, bool lucky, float size)
    {
        Rarity = rarity;
        Object.Rect.SizeDelta = new Vector2(size);
        reward.SetParent(m_rewardRoot);
        (reward.Rect.AnchorMin, reward.Rect.AnchorMax, reward.Rect.Pivot) = (new Vector2(0.5f), new Vector2(0.5f), new Vector2(0.5f));
        (reward.Rect.AnchoredPosition, reward.Rect.SizeDelta) = (Vector2.Zero, new Vector2(size));
        m_rewardRoot.Active = false;
        m_button.Sprite = Content.Load<Sprite>("items/item_back_" + rarity);
        BaseItemIcon.LoadGlowEffect(rarity, size * 1.5f)?.SetParent(m_glow);
        SetLucky(lucky);
    }

    public void SetLucky(bool state)
    {
        Lucky = state;
        m_animator.SetBool("lucky", state);
    }

    protected override void OnEnable()
    {
        m_animator.SetBool("hide", m_revealed);
        m_animator.SetBool("lucky", Lucky);
    }

    public void RevealReward(bool forceParticles)
    {
        // One swipe can reach the same card through both OnPointerLeave and OnPointerRelease, so a
        // second call must not repeat the effect, the sound and the event.
        if (m_revealed)
            return;
        m_revealed = true;
        m_rewardRoot.Active = true;
        if (forceParticles || Lucky)
            BaseItemIcon.LoadOpenEffect(Rarity)?.SetParent(m_glow);
        m_animator.SetBool("hide", true);
        AudioPlayerWrapper.PostEvent("ui/quests/quest_claim_reward");
        OnReveal?.Invoke(this);
    }

    public void OnPointerPress(PointerEvent e) => e.CancelClick();

    public void OnPointerLeave(PointerEvent e)
    {
        if (e.IsDown)
            RevealReward(true);
    }

    /// <summary>
    /// Turns the card on which the pointer is released, which need not be the one that was pressed.
    /// A swipe that starts on one card and ends on another turns the first in OnPointerLeave and
    /// the second here.
    /// </summary>
    public void OnPointerRelease(PointerEvent e) => e.Under?.GetInParents<UnrevealedGachaReward>()?.RevealReward(true);
}
