using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Combat;

/// <summary>Pauses that hold for all skills of a player.</summary>
public static class SkillSystem
{
    /// <summary>What is left of a pause, from 1 to 0. One that begins later counts as none.</summary>
    internal static float Fraction(uint begin, uint end, uint now)
    {
        if (begin == end)
            return 0;
        var (length, elapsed) = ((float)(end - begin), (float)(now - begin));
        return Math.Clamp(1 - elapsed / length, 0, 1);
    }

    /// <summary>A player's pauses after each activation and while stunned. It stands in a field: change it there, not in a copy.</summary>
    public struct GlobalCooldown
    {
        private static float? s_globalCooldownLength;

        private uint m_globalCooldownBegin, m_globalCooldownEnd;
        private Skill? m_globalCooldownException;
        private uint m_stunCooldownBegin, m_stunCooldownEnd;

        private static uint Now => BattleClock.Frame.Id;

        /// <summary>Seconds.</summary>
        public static float GetGlobalCooldownLength()
        {
            s_globalCooldownLength ??= StaticData.GetConfigFloat("GLOBAL_COOLDOWN");
            return PlayedMap.ArenaRules is { global_cooldownSpecified: true } rules ? Frame.FramesToSeconds(rules.global_cooldown) : s_globalCooldownLength.Value;
        }

        private static uint Length => (uint)Frame.SecondsToFrames(GetGlobalCooldownLength());

        /// <param name="except">The one skill that may go on: a clip paces itself.</param>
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

        /// <summary>The stun that lasts longest counts; one without a known end until the server takes it off.</summary>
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
