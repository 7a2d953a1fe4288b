using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.SeaEffects;

/// <summary>Loads all templates that a battle may need before it begins, so that the game doesn't stall at a shot. They are released with the map.</summary>
public sealed class CombatAssets : Behaviour
{
    private const int UsualTrails = 5;

    protected override void OnCreate()
    {
        if (!PlayedMap.IsHub)
            PreloadCombatAssets();
    }

    protected override void OnDestroy() => ReleaseCombatAssets();

    public static void PreloadCombatAssets()
    {
        IEnumerable<string?> names = StaticData.Effects.Data.Select(row => row.Visual)
            .Concat(StaticData.Projectiles.Data.Select(row => row.Visual))
            .Concat(StaticData.Ships.Data.SelectMany(row => (string?[])[row.Prefab, row.DeadPrefab, row.DeathEffect]))
            .Concat(StaticData.Skills.Data.Select(row => string.IsNullOrEmpty(row.AimingVisualization) ? null : "battle/aiming/" + row.AimingVisualization))
            .Concat(StaticData.Items.Data.Select(row => row.Prefab))
            .Concat(["BuffIcon", "BuffIconIndicator", "ChargeBackShield", "effects/ChargeBack"]);
        foreach (var name in names)
            ResourcesCache.Load<SceneObject>(name);
        // Effects without an end of their own end with their particles.
        foreach (var row in StaticData.Effects.Data)
        {
            if (ResourcesCache.Load<SceneObject>(row.Visual) is { } effect && effect.Get<EndsWithParticles>() == null && effect.Get<EffectBehaviour>() == null)
                effect.AddComponent<EffectBehaviour>();
        }
        CannonTrailPool.Reserve(UsualTrails);
    }

    /// <summary>Releases what <see cref="PreloadCombatAssets"/> has loaded.</summary>
    public static void ReleaseCombatAssets()
    {
        ResourcesCache.Clear();
        CannonTrailPool.Clear();
    }
}
