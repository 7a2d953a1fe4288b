/*
 * Chooses a prefab, a particle count and a destination for a gain, then copies the prefab to a
 * screen point and emits the particles there. Both ways of spawning, for resources and for boosts,
 * end in SpawnGeneric, which hands the particles to an attractor that pulls them to the counter.
 * Resources also leave a time stamp, which SpawnGain reads to avoid showing the same gain twice. A
 * screen that wants its own starting point must therefore call Spawn before SpawnGain is called
 * for that resource.
 */
using System.Numerics;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>Lets gained resources fly as particles to the counter that shows their amount.</summary>
public sealed class EffectController : SingletonBehaviour<EffectController>
{
    private const float EffectSeconds = 5;

    /// <summary>For this long after a screen has shown a gain, <see cref="SpawnGain"/> doesn't show it again.</summary>
    private const double SecondsOfFlight = 3;

    [Bound] private RectTransform m_canvas = null!;
    [Bound] private Transform? m_upgradeMaterialsCollisionPlane;
    [Bound] private Transform? m_boostCollisionPlane;
    [Bound] private SceneObject m_goldPrefab = null!;
    [Bound] private SceneObject m_sugarPrefab = null!;
    [Bound] private SceneObject m_pearlPrefab = null!;
    [Bound] private SceneObject m_guildTokenPrefab = null!;

    /// <summary>The materials for upgrades, and the plans for evolving, by rarity from 1.</summary>
    [Bound] private List<SceneObject> m_metalPrefabs = [];
    [Bound] private List<SceneObject> m_partsPrefabs = [];
    [Bound] private List<SceneObject> m_boostPrefabs = [];
    [Bound] private SceneObject m_eventTicketPrefab = null!;
    [Bound] private SceneObject m_eventCoinPrefab = null!;
    [Bound] private SceneObject m_shipCoinPrefab = null!;
    [Bound] private ParticleAttractor? m_upgradeMaterialAttractor;
    [Bound] private ParticleAttractor? m_boostAttractor;
    /// <summary>
    /// When each resource was last spawned, in real time. Boosts aren't recorded.
    /// </summary>
    private readonly Dictionary<ResourceType.Type, double> m_spawned = [];

    /// <summary>How many particles stand for an amount: from <paramref name="least"/> up to 100 for <paramref name="much"/> or more.</summary>
    private static int ParticleCount(uint amount, float much, int least = 10) => (int)(least + (100 - least) * Math.Min(amount / much, 1));

    /// <summary>Shows a gain from the middle of the screen, unless a screen has shown one of this resource just now.</summary>
    public void SpawnGain(ResourceType.Type resource, uint amount)
    {
        // A resource without an entry counts as spawned endlessly long ago, so its first gain is
        // shown.
        if (GameTime.RealTime - m_spawned.GetValueOrDefault(resource, double.MinValue) > SecondsOfFlight)
            Spawn(resource, new Vector2(Device.ScreenWidth / 2f, Device.ScreenHeight * 0.4f), amount);
    }

    /// <param name="position">The screen point where the particles start.</param>
    public void Spawn(ResourceType.Type resource, Vector2 position, uint amount)
    {
        m_spawned[resource] = GameTime.RealTime;
        // Without the limit, an amount above int.MaxValue could become negative in the cast and
        // win each Math.Min below.
        var cappedAmount = (int)Math.Min(amount, int.MaxValue);
        switch (resource)
        {
            case ResourceType.Type.SC_CREW:
                // Half of the full amount gives 10 + 90 * 0.5 = 55 particles.
                SpawnMoney(resource, position, m_sugarPrefab, ParticleCount(amount, 1_000_000));
                break;
            case ResourceType.Type.SC_ITEM:
                SpawnMoney(resource, position, m_goldPrefab, ParticleCount(amount, 1_000_000));
                break;
            case ResourceType.Type.HC:
                SpawnMoney(resource, position, m_pearlPrefab, ParticleCount(amount, 14_000));
                break;
            case >= ResourceType.Type.SC_UPGRADE_R1 and <= ResourceType.Type.SC_UPGRADE_R5:
                // The amount itself is a second limit, so that there are never more particles than
                // units: 5 units give 5 particles although the scale begins at 30, while 7,000
                // give 65.
                SpawnParts(resource, position, m_metalPrefabs, Math.Min(cappedAmount, ParticleCount(amount, 14_000, 30)));
                break;
            case >= ResourceType.Type.SC_EVOLVE_R1 and <= ResourceType.Type.SC_EVOLVE_R5:
                // Up to 100 units this shows one particle for each, because 10 + 0.9 * amount
                // doesn't fall below the amount before that; from there on it stays at 100.
                SpawnParts(resource, position, m_partsPrefabs, Math.Min(cappedAmount, ParticleCount(amount, 100)));
                break;
            case ResourceType.Type.SC_GUILD:
                // The plane and attractor given here serve only when no bar for guild tokens is
                // shown.
                SpawnMoney(resource, position, m_guildTokenPrefab, Math.Min(cappedAmount, ParticleCount(amount, 100_000)), m_upgradeMaterialsCollisionPlane, m_upgradeMaterialAttractor);
                break;
            case ResourceType.Type.SC_EVENT_TICKET:
                // Tickets and the two kinds of coins below get one particle for each unit, without
                // the scale.
                SpawnMaterial(position, m_eventTicketPrefab, cappedAmount);
                break;
            case ResourceType.Type.SC_BATTLE_COIN:
                SpawnMaterial(position, m_eventCoinPrefab, cappedAmount);
                break;
            case ResourceType.Type.SC_SHIP_COIN:
                SpawnMaterial(position, m_shipCoinPrefab, cappedAmount);
                break;
        }
    }

    /// <summary>
    /// The two normal kinds use the first prefab and any other kind the second, so the list needs
    /// both.
    /// </summary>
    public void Spawn(GuildQuestBoostType.Type boost, Vector2 position, uint amount) =>
        SpawnGeneric(position, m_boostPrefabs[boost is GuildQuestBoostType.Type.NORMAL_SINGLE or GuildQuestBoostType.Type.NORMAL_GUILD ? 0 : 1],
            m_boostCollisionPlane, m_boostAttractor, (int)amount);

    /// <summary>Sends the particles to the resource's own bar if one is shown, otherwise to the given target.</summary>
    private void SpawnMoney(ResourceType.Type resource, Vector2 position, SceneObject prefab, int count, Transform? plane = null, ParticleAttractor? attractor = null)
    {
        // A bar without an attractor is passed over, as it couldn't pull the particles in. Plane
        // and attractor are replaced together, so that they belong to the same counter. If no bar
        // fits and the caller gave no target, the particles fly without one.
        if (Scenes.FindAll<IResourceTarget>().Find(bar => bar.Kind == resource && bar.Target.Attractor != null) is { } bar)
            (plane, attractor) = bar.Target;
        SpawnGeneric(position, prefab, plane, attractor, count);
    }

    private void SpawnParts(ResourceType.Type resource, Vector2 position, List<SceneObject> prefabs, int count)
    {
        // Exactly one row must exist for the resource, otherwise Single throws. A row without a
        // rarity counts as rarity 1, which is index 0 in the list.
        var rarity = StaticData.Resources.Data.Single(row => row.ResourceID == resource).Rarity ?? 1;
        SpawnMaterial(position, prefabs[rarity - 1], count);
    }

    private void SpawnMaterial(Vector2 position, SceneObject prefab, int count) =>
        SpawnGeneric(position, prefab, m_upgradeMaterialsCollisionPlane, m_upgradeMaterialAttractor, count);

    private void SpawnGeneric(Vector2 position, SceneObject prefab, Transform? plane, ParticleAttractor? attractor, int count)
    {
        var effect = prefab.Copy(Object.Parent);
        // If the point can't be converted to the canvas, the copy stays where the prefab puts it.
        if (CanvasCameras.ToLocal(m_canvas, position, null, out var at))
            effect.Rect.AnchoredPosition = at;
        // Nothing has to be taken off the attractor afterwards: it drops systems that are no
        // longer alive by itself.
        effect.Destroy(EffectSeconds);
        // Each prefab needs a child with this name that carries the particles.
        var particles = effect.Find("Resources")!.Require<Particles>();
        if (plane != null)
            particles.Planes.Add(plane);
        particles.Emit(count);
        attractor?.AddParticleSystem(particles);
    }
}
