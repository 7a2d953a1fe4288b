using System.Numerics;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;

namespace Zorth.Client.Battle.Combat;

/// <summary>Shows how damaged a ship is: it first steams, then smokes, then burns. Repairs end the effects.</summary>
[UpdateOrder(UpdateOrders.Followers)]
public sealed class DamageLook : Behaviour
{
    /// <summary>The effects, and the share of its health below which a ship shows each.</summary>
    private static readonly (float Below, string Effect)[] s_signs = [(0.65f, "DamageSteam"), (0.40f, "DamageSmoke"), (0.20f, "DamageFire")];

    /// <summary>The opacity of the effects on the player's own ship, so that its smoke doesn't hide targets.</summary>
    private const float OwnAlpha = 0.3f;

    [Bound] private Vector3 m_place = new(0, 0.34f, -0.12f);
    private readonly SceneObject?[] m_shown = new SceneObject?[s_signs.Length];
    private Boat? m_boat;

    protected override void OnStart()
    {
        m_boat = GetInParents<Boat>();
        Enabled = m_boat != null;
    }

    protected override void OnUpdate()
    {
        var health = m_boat is { HP: { } hp, Player: { HP: > 0 } player } ? hp / (float)player.HP : 1;
        for (var i = 0; i < s_signs.Length; i++)
        {
            // Smoke takes the place of steam.
            var shows = health < s_signs[i].Below && !(i == 0 && health < s_signs[1].Below);
            if (shows == (m_shown[i] != null))
                continue;
            if (shows)
            {
                m_shown[i] = Effects.Spawn(s_signs[i].Effect, m_place, null, Object);
                if (m_boat is PlayerBoat && i < s_signs.Length - 1)
                    MakeTransparent(m_shown[i]);
                continue;
            }
            foreach (var particles in m_shown[i]!.GetAllInChildren<Particles>(true))
                particles.Stop();
            m_shown[i] = null;
        }
    }

    private static void MakeTransparent(SceneObject? effect)
    {
        foreach (var particles in effect?.GetAllInChildren<Particles>(true) ?? [])
            particles.StartColour = particles.StartColour.WithAlpha(OwnAlpha);
    }
}
