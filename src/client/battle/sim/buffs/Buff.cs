using System.Numerics;
using Zorth.Client.Net;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Sim;

/// <summary>Something good or bad that lasts on a ship for a while. The server decides; this is for the eye and for rules that ask.</summary>
public sealed class Buff
{
    public enum State
    {
        INACTIVE,
        ACTIVE,

        /// <summary>Its time is over here; it stays listed until the server removes it.</summary>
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

    /// <summary>The shield on the water that this buff belongs to.</summary>
    public uint? ProjectileId { get; internal set; }

    /// <summary>What is seen of it on the ship.</summary>
    public SceneObject? Effect { get; private set; }

    /// <summary>Seconds; negative once it has passed, null without an end.</summary>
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

    /// <summary>The sign that shows it goes; another may show it again.</summary>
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
