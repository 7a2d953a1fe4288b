using System.Numerics;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Sim;

/// <summary>An effect on a ship that lasts for a while, good or bad. The server applies it; the client shows it and uses it in conditions of skills.</summary>
public sealed class Buff
{
    public enum State
    {
        INACTIVE,
        ACTIVE,

        /// <summary>Its time has run out. It stays in the list until the server removes it.</summary>
        ENDED,
    }

    private readonly Boat m_effectTarget;
    private readonly uint m_effectId;
    private readonly uint m_startFrame;
    private uint? m_endFrame;
    private State m_state;
    private IBuffIcon? m_buffIcon;

    internal Buff(uint id, uint effectId, uint startFrame, uint? endFrame, Boat target, EffectPerksRow? perk)
    {
        (ID, m_effectId, m_startFrame, m_endFrame, m_effectTarget) = (id, effectId, startFrame, endFrame, target);
        PlayerID = target.Player.ID;
        BuffName = EffectRow.Get(effectId).BuffPerk ?? "";
        Type = perk?.BuffType ?? PerksBuffType.BuffType.NONE;
        BuffIconName = perk?.BuffIcon;
        SetState(State.ACTIVE);
    }

    public uint ID { get; }

    public uint PlayerID { get; }

    public string BuffName { get; }

    public string? BuffIconName { get; }

    public PerksBuffType.BuffType Type { get; }

    /// <summary>The server's number of the shield that this buff belongs to; null if it isn't a shield's.</summary>
    public uint? ProjectileId { get; internal set; }

    /// <summary>Its visual effect on the ship; null if it has none.</summary>
    public SceneObject? Effect { get; private set; }

    /// <summary>The seconds that are left; negative after its end, null if it has no end.</summary>
    public float? DurationLeft => m_endFrame is { } end ? RealtimeConnection.Instance?.SecondsTo(end) ?? 0 : null;

    public uint GetStartFrame() => m_startFrame;

    public uint? GetEndFrame() => m_endFrame;

    internal void SetEnd(uint endFrame)
    {
        m_endFrame = endFrame;
        if (m_buffIcon is { } icon)
            (icon.StartFrame, icon.EndFrame) = (m_startFrame, m_endFrame);
        SetState(State.ACTIVE);
    }

    public void SetState(State state)
    {
        if (state == State.ENDED)
            RemoveVisual();
        else if (state == State.ACTIVE && m_state != State.ACTIVE)
            CreateVisual();
        m_state = state;
    }

    internal void Step()
    {
        if (m_state == State.ACTIVE && DurationLeft < 0)
            SetState(State.ENDED);
    }

    public void AddIcon(IBuffIcon icon)
    {
        if (m_buffIcon.IsAlive())
        {
            Log.Error("Creating multiple icons for one Buff!");
            m_buffIcon.Remove();
        }
        m_buffIcon = icon;
        (icon.StartFrame, icon.EndFrame) = (m_startFrame, m_endFrame);
    }

    /// <summary>Removes its icon. Another one can be added afterwards.</summary>
    public void RemoveIcon()
    {
        m_buffIcon?.Remove();
        m_buffIcon = null;
    }

    private void CreateVisual()
    {
        if (!m_effectTarget.IsAlive() || m_effectTarget.MeshRoot is not { } hull || EffectRow.Get(m_effectId).Visual is not { Length: > 0 } name)
            return;
        if (ResourcesCache.Load<SceneObject>(name) is not { } template)
        {
            Log.Warning($"Effect visualization effects/{name} not found in assets!");
            return;
        }
        Effect = template.CopyDetached();
        Effect.Transform.LocalPosition = Vector3.Zero;
        Effect.Active = true;
        Effect.SetParent(hull);
    }

    internal void RemoveVisual()
    {
        if (Effect.IsAlive())
            (Effect.Get<EffectBehaviour>() ?? Effect.AddComponent<EffectBehaviour>()).Stop();
        Effect = null;
        RemoveIcon();
    }
}
