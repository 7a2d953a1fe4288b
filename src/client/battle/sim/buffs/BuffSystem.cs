using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Sim;

/// <summary>Keeps all buffs of a battle, in the order in which they were added.</summary>
public sealed class BuffSystem : SingletonBehaviour<BuffSystem>
{
    /// <summary>A shield that a skill has created. Its buff is removed together with it.</summary>
    private sealed class ProjectileInfo
    {
        public uint? ProjectileId;
    }

    /// <summary>Raised with a new buff, its ship and its row, if the buff has a type or an icon.</summary>
    public static ZorthEvent<Buff, Boat, EffectPerksRow> OnAdd = new();

    /// <summary>Raised with a player's id when a stun may have begun, changed or ended.</summary>
    public static ZorthEvent<uint> OnStunChanged = new();

    private readonly List<Buff> m_buffs = [];
    private readonly Dictionary<uint, ProjectileInfo> m_playerProjectiles = [];
    private readonly Dictionary<uint, ProjectileInfo> m_othersProjectiles = [];
    private readonly Dictionary<uint, Dictionary<PerksBuffType.BuffType, List<Buff>>> m_playerBuffs = [];
    private readonly List<uint> m_entriesToBeRemoved = [];

    public void NewBuff(uint id, uint effectId, uint startFrame, uint? endFrame, Boat target)
    {
        var name = EffectRow.Get(effectId).BuffPerk;
        var perk = string.IsNullOrEmpty(name) ? null : EffectPerksRow.Get(name);
        var buff = new Buff(id, effectId, startFrame, endFrame, target, perk);
        if (perk != null && (buff.Type != PerksBuffType.BuffType.NONE || !string.IsNullOrEmpty(perk.BuffIcon)))
            OnAdd.Invoke(buff, target, perk);
        m_buffs.Add(buff);
        if (!m_playerBuffs.TryGetValue(buff.PlayerID, out var byType))
            m_playerBuffs[buff.PlayerID] = byType = [];
        if (!byType.TryGetValue(buff.Type, out var list))
            byType[buff.Type] = list = [];
        list.Add(buff);
        NotifyStun(buff);
    }

    private static void NotifyStun(Buff buff)
    {
        if (buff.Type == PerksBuffType.BuffType.STUN)
            OnStunChanged.Invoke(buff.PlayerID);
    }

    public void BuffDurationChanged(uint id, uint endFrame)
    {
        if (m_buffs.Find(b => b.ID == id) is not { } buff)
            return;
        buff.SetEnd(endFrame);
        NotifyStun(buff);
    }

    public void BuffRemoved(uint id)
    {
        if (m_buffs.Find(b => b.ID == id) is not { } buff)
            return;
        Remove(buff);
        NotifyStun(buff);
    }

    public void ProjectileRemoved(uint projectileId)
    {
        if (m_buffs.Find(b => b.ProjectileId == projectileId) is { } buff)
            Remove(buff);
    }

    private void Remove(Buff buff)
    {
        m_playerBuffs[buff.PlayerID][buff.Type].Remove(buff);
        buff.RemoveVisual();
        m_buffs.Remove(buff);
    }

    /// <summary>Remembers the activation of a skill if it creates a shield, so that the shield can be matched with its buff.</summary>
    /// <param name="activation">The activation's number: the client's for its own player, the server's for others.</param>
    public void RegisterSkillActivation(IEnumerable<EffectRow> effects, uint activation, bool localPlayer)
    {
        if (effects.Any(e => e.Reason == EffectsReason.Reason.ACTIVATE && e.ProcAction == EffectsProcAction.Action.SPAWN && IsShield(e.BuffPerk)))
            (localPlayer ? m_playerProjectiles : m_othersProjectiles)[activation] = new ProjectileInfo();
    }

    public void RegisterProjectile(string? projectile, uint projectileId, uint activation, bool localPlayer)
    {
        if (IsShield(projectile) && (localPlayer ? m_playerProjectiles : m_othersProjectiles).TryGetValue(activation, out var info))
            info.ProjectileId = projectileId;
    }

    private static bool IsShield(string? projectile) =>
        !string.IsNullOrEmpty(projectile) && ProjectileRow.Get(projectile).Type is ProjectileType.Type.SHIELD or ProjectileType.Type.SECTOR_SHIELD;

    public Dictionary<PerksBuffType.BuffType, List<Buff>>? GetPlayerBuffs(uint playerID) => m_playerBuffs.GetValueOrDefault(playerID);

    public List<Buff>? GetPlayerBuffs(uint playerID, PerksBuffType.BuffType buffType) => GetPlayerBuffs(playerID)?.GetValueOrDefault(buffType);

    public Buff? FindBuff(uint player, string conditionValue) => m_buffs.Find(b => b.PlayerID == player && b.BuffName == conditionValue);

    protected override void OnUpdate()
    {
        MatchShieldsWithBuffs(m_playerProjectiles);
        MatchShieldsWithBuffs(m_othersProjectiles);
        foreach (var buff in m_buffs)
            buff.Step();
    }

    private void MatchShieldsWithBuffs(Dictionary<uint, ProjectileInfo> projectiles)
    {
        if (projectiles.Count == 0)
            return;
        foreach (var (activation, info) in projectiles)
        {
            if (info.ProjectileId is not { } id)
                continue;
            foreach (var buff in m_buffs)
            {
                if (buff.Type == PerksBuffType.BuffType.SHIELD)
                    buff.ProjectileId ??= id;
            }
            m_entriesToBeRemoved.Add(activation);
        }
        foreach (var activation in m_entriesToBeRemoved)
            projectiles.Remove(activation);
        m_entriesToBeRemoved.Clear();
    }
}
