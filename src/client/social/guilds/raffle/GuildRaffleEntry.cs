using Zorth.Client.Items;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Social.Guilds;

/// <summary>A prize of the raffle. Its background and its stars show how good it is.</summary>
public sealed class GuildRaffleEntry : Behaviour
{
    /// <summary>From this id on, a bundle id means an item: its id is what remains.</summary>
    private const uint FirstItem = 10_000_000;
    private const int StarsPerBackground = 3;
    private const float FlipSeconds = 0.24f;

    private static readonly string[] s_backgrounds = ["people/prize", "people/prizeRare", "people/prizeBest"];

    [Bound] private Image m_background = null!;
    [Bound] private Pips m_stars = null!;
    [Bound] private SceneObject m_highlight = null!;
    [Bound] private RewardLabel m_reward = null!;
    private RaffleSlot? m_next;
    private Reward? m_shown;
    private bool m_isLegendary;
    private float m_flip = 1;

    public SceneObject RewardRoot => m_reward.Object;

    /// <summary>The prize in a slot; null if it can't be shown.</summary>
    public static Reward? RewardOf(RaffleSlot slot)
    {
        if (slot.bundle_id >= FirstItem)
            return new Reward { item_id = slot.bundle_id - FirstItem };
        var bundle = StaticData.Bundles.Single(row => row.ID == slot.bundle_id);
        return bundle.Resources is [var only] ? new Reward { resource = new Proto.Resource { type = only.Type, amount = (uint)only.Value } }
            : bundle.Items is [var item] ? new Reward { item_id = BaseItemRow.GetRow<BaseItemRow>(item)!.ID } : null;
    }

    public void Prepare(RaffleSlot slot, bool legendary)
    {
        m_isLegendary = legendary;
        var grade = (int)Math.Max(slot.level, 1) - 1;
        UIUtils.SetSprite(m_background, s_backgrounds[legendary ? 2 : Math.Min(grade / StarsPerBackground, 2)]);
        (m_stars.Count, m_stars.Filled) = (grade % StarsPerBackground + 1, grade % StarsPerBackground + 1);
        m_shown = RewardOf(slot);
        m_reward.Prepare(m_shown);
    }

    /// <summary>Opens information about the prize if it is a resource. Items react to a click themselves.</summary>
    public void Explain()
    {
        if (m_shown?.resource is { } resource)
            Doors.Open("resource", resource.type);
    }

    public void EnableHighlight(bool isLit) => m_highlight.Active = isLit;

    /// <summary>Plays an animation in which the entry turns over and shows another prize.</summary>
    public void Flip(RaffleSlot slot, bool? legendary = null)
    {
        (m_next, m_flip) = (slot, 0);
        m_isLegendary = legendary ?? m_isLegendary;
    }

    protected override void OnDisable()
    {
        if (m_next != null)
            Prepare(m_next, m_isLegendary);
        (m_next, m_flip, Transform.LocalScale) = (null, 1, Vector3.One);
    }

    protected override void OnUpdate()
    {
        if (m_flip >= 1)
            return;
        m_flip = Math.Min(1, m_flip + GameTime.Delta / FlipSeconds);
        if (m_flip >= 0.5f && m_next != null)
        {
            Prepare(m_next, m_isLegendary);
            m_next = null;
        }
        Transform.LocalScale = new Vector3(Math.Max(0.02f, MathF.Abs(1 - 2 * m_flip)), 1, 1);
    }
}
