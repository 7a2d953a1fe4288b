using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>The icon of a buff on a ship, with a ring and a number for the time that is left.</summary>
public sealed class BuffIcon : Behaviour, IBuffIcon
{
    private const int ReadyCopies = 8;

    [Bound] private Image m_bg = null!;
    [Bound] private Image m_ring = null!;
    [Bound] private Image m_icon = null!;
    [Bound] private Label? m_timer;
    private GameObjectPool m_owner = null!;

    public uint StartFrame { get; set; }

    public uint? EndFrame { get; set; }

    /// <summary>Creates an icon for a buff; null if no battle is shown.</summary>
    /// <param name="isIndicator">Whether it is a small one over a ship, not one in the row of the player's ship.</param>
    public static BuffIcon? Create(EffectPerksRow row, bool isIndicator)
    {
        if (BuffStrip.Instance is not { } strip)
            return null;
        ref var pool = ref isIndicator ? ref strip.IndicatorBuffIconPool : ref strip.BuffIconPool;
        if (pool == null)
        {
            if (ResourcesCache.Load<SceneObject>(isIndicator ? "BuffIconIndicator" : "BuffIcon") is not { } template)
                return null;
            pool = new GameObjectPool(template, ReadyCopies);
        }
        var icon = pool.Alloc().Require<BuffIcon>();
        icon.m_owner = pool;
        icon.Prepare(row);
        return icon;
    }

    private void Prepare(EffectPerksRow row)
    {
        m_icon.Sprite = SceneAssets.Get<Sprite>(row.BuffIcon);
        m_bg.Colour = row.BuffColor!.Value;
        m_ring.Colour = row.BuffRingColor!.Value;
    }

    public void PutInto(SceneObject container, bool first)
    {
        Object.SetParent(container);
        if (first)
            Object.MoveFirst();
        Object.Active = true;
        Show();
    }

    public void Remove()
    {
        if (this.IsAlive())
            m_owner.Free(Object, true);
    }

    protected override void OnUpdate() => Show();

    private void Show()
    {
        m_ring.Fill = FractionLeft(StartFrame, EndFrame, BattleClock.Frame.Id);
        if (m_timer != null)
            m_timer.Text = EndFrame is { } end ? StringUtils.FloatToStringOneDecimal(Math.Max(RealtimeConnection.Instance?.SecondsTo(end) ?? 0, 0)) : "";
    }

    public static float FractionLeft(uint start, uint? end, uint now) =>
        end is not { } last ? 1 : last == start ? 0 : Math.Clamp(1 - (now - start) / (float)(last - start), 0, 1);
}
