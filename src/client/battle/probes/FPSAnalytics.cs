/*
 * Counts each frame into a range of 5 frames per second, but only while the last CombatState
 * message has its state set; before the first message nothing is counted.
 */
using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Match;

namespace Zorth.Client.Battle.Probes;

/// <summary>Reports the frames per second during a battle.</summary>
public sealed class FPSAnalytics() : BucketProbe(25, 5)
{
    private CombatState? m_combatState;

    protected override string EventName => "framerate";

    protected override void OnCreate() => this.Listen<CombatState>(msg => m_combatState = msg);

    protected override void OnUpdate()
    {
        if (m_combatState is { state: true })
            Count(BucketOf(GameTime.RealDelta), GameTime.RealDelta);
    }

    /// <summary>
    /// A frame of 0.03 seconds gives 1 / 0.15 = 6.67, so bucket 6, named 30-35. The limit of 24 is
    /// applied before the cast, since a tiny dt gives a quotient too large for an int.
    /// </summary>
    internal static int BucketOf(float dt) => dt <= 0 ? 0 : (int)Math.Min(24, 1 / (dt * 5));

    protected override void Fill(Dictionary<string, string> param)
    {
        param["average"] = ((long)MathF.Round(Samples / FrameTime)).ToString(CultureInfo.InvariantCulture);
        param["half_resolution"] = QualityOptions.HalfResolution ? "1" : "0";
        param["match_type"] = ((int)ArenaRulesExtensions.MatchType(PlayedMap.ArenaRules)).ToString(CultureInfo.InvariantCulture);
    }
}
