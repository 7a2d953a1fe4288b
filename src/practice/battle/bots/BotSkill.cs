namespace Zorth.Practice;

/// <summary>How well a bot aims and how fast it reacts: the better it is, the smaller its errors.</summary>
/// <param name="Level">0.15 for the first opponents to 0.65 for the best.</param>
public readonly record struct BotSkill(float Level)
{
    private static readonly (int Captain, float Skill)[] s_levels = [(1, 0.15f), (2, 0.25f), (4, 0.35f), (6, 0.45f), (10, 0.5f), (15, 0.55f), (20, 0.6f), (25, 0.65f)];

    /// <summary>Number of a player's first battles in which the opponents are weaker than usual.</summary>
    public const int HelpedBattles = 10;

    /// <summary>Returns how much lower the opponents' level is in a player's first battles, so that the player wins nearly all of them.</summary>
    public static float EaseForNewcomers(int battles) => battles < 3 ? 0.3f : battles < HelpedBattles ? 0.2f : 0;

    /// <summary>Returns how much lower the opponents' level is after this many defeats in a row, so that nobody loses for a whole evening.</summary>
    public static float EaseAfterDefeats(int defeats) => Math.Clamp((defeats - 1) * 0.1f, 0, 0.3f);

    /// <summary>Aims at where the target is, without an error and without a lead, as the game does for players who only tap the trigger.</summary>
    public bool AimsWithoutLead { get; init; }

    public static BotSkill ForCaptain(int level) => new(s_levels.Last(step => level >= step.Captain || step.Captain == 1).Skill);

    /// <summary>Standard deviation of the aim, in radians.</summary>
    public float AimError => AimsWithoutLead ? 0 : MathF.Max(3.5f - 2.8f * Level, 0.5f) * MathF.PI / 180;

    /// <summary>Standard deviation of the lead, as a share of it.</summary>
    public float LeadError => MathF.Max(0.595f - 0.485f * Level, 0.05f);

    /// <summary>Mean seconds between the moment when it could fire and its shot.</summary>
    public float Delay => 0.2f + 0.3f * MathF.Exp(-(Level - 0.15f) * 5.5f);
}
