using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

/// <summary>The cooldown that all skills of a player share.</summary>
public static class SkillSystem
{
    /// <summary>The share of a cooldown that is left, from 1 to 0. It is 0 for one that hasn't begun yet.</summary>
    internal static float Fraction(uint begin, uint end, uint now)
    {
        if (begin == end)
            return 0;
        var (length, elapsed) = ((float)(end - begin), (float)(now - begin));
        return Math.Clamp(1 - elapsed / length, 0, 1);
    }

    /// <summary>The time in which a player can't use skills: after each activation, and while stunned. This is a struct: change it in its field, not in a copy.</summary>
    public struct GlobalCooldown
    {
        private static float? s_globalCooldownLength;

        private uint m_globalCooldownBegin, m_globalCooldownEnd;
        private Skill? m_globalCooldownException;
        private uint m_stunCooldownBegin, m_stunCooldownEnd;

        private static uint Now => BattleClock.Frame.Id;

        /// <summary>The length of the cooldown after an activation, in seconds.</summary>
        public static float GetGlobalCooldownLength()
        {
            s_globalCooldownLength ??= StaticData.GetConfigFloat("GLOBAL_COOLDOWN");
            return PlayedMap.ArenaRules is { global_cooldownSpecified: true } rules ? Frame.FramesToSeconds(rules.global_cooldown) : s_globalCooldownLength.Value;
        }

        private static uint Length => (uint)Frame.SecondsToFrames(GetGlobalCooldownLength());

        /// <param name="except">A skill that may still be used, since its clip has a pause of its own; null for none.</param>
        public void SetGlobalCooldownFromBegin(uint begin, Skill? except) =>
            (m_globalCooldownBegin, m_globalCooldownEnd, m_globalCooldownException) = (begin, begin + Length, except);

        public void SetGlobalCooldownFromEnd(uint end, Skill? except) =>
            (m_globalCooldownBegin, m_globalCooldownEnd, m_globalCooldownException) = (end - Length, end, except);

        public readonly bool HasException(Skill? skill) => m_globalCooldownException == skill;

        public readonly float GetGlobalCooldown(Skill? forSkill) =>
            forSkill != null && HasException(forSkill) ? 0 : Fraction(m_globalCooldownBegin, m_globalCooldownEnd, Now);

        public readonly float GlobalCooldownEnd(Skill? forSkill) => forSkill != null && HasException(forSkill) ? 0 : m_globalCooldownEnd;

        public void SetStun(uint begin, uint end) => (m_stunCooldownBegin, m_stunCooldownEnd) = (begin, end);

        public readonly float GetStunCooldown() => Fraction(m_stunCooldownBegin, m_stunCooldownEnd, Now);

        public readonly float StunCooldownEnd() => m_stunCooldownEnd;

        /// <summary>Sets the stun to the player's buff that lasts longest. One without a known end lasts until the server removes it.</summary>
        public void UpdateStun(uint playerId)
        {
            Buff? longest = null;
            foreach (var buff in BuffSystem.Instance?.GetPlayerBuffs(playerId, PerksBuffType.BuffType.STUN) ?? [])
            {
                if (longest == null || (buff.DurationLeft ?? float.MaxValue) > (longest.DurationLeft ?? float.MaxValue))
                    longest = buff;
            }
            if (longest == null)
                ResetStunCooldown();
            else
                SetStun(longest.GetStartFrame(), longest.GetEndFrame() ?? uint.MaxValue);
        }

        public void ResetGlobalCooldown() => m_globalCooldownBegin = m_globalCooldownEnd = Now;

        public void ResetStunCooldown() => m_stunCooldownBegin = m_stunCooldownEnd = Now;

        public void ResetCooldowns()
        {
            ResetGlobalCooldown();
            ResetStunCooldown();
        }
    }
}
