/*
 * Keeps ten ships busy by telling the client what a server would: movement, shots and hits. Fight
 * starts the battle and a Fleet coroutine, which on each frame decides whose update, shot or hit
 * is due. The own ship is the exception, as she sails by a held key and fires through the aiming
 * code. Fires and Tells are read on every frame, so they can silence the fleet while it runs. Play
 * lets the fight go on for a while, then stops it, repairs everybody and looks for leftover smoke.
 */
using System.Collections;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Engine;
using Zorth.Proto;
using Phase = Zorth.Proto.ArenaState.State;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Scenes;

/// <summary>Ten ships under way, all of them firing as fast as they can: the busiest that a battle gets. The benchmark of frames plays it too.</summary>
public sealed class FullFire : SampleBattle
{
    /// <summary>
    /// One weapon for each ship, the first for ship 1. The length also sets how many reload times
    /// are kept and which ships can be hit, so it must match the number of ships.
    /// </summary>
    private static readonly string[] s_weapons =
        ["DECK_GUN_R1_E1", "RATTLE_GUN_R1_E1", "LONG_GUN_R1_E1", "MORTAR_R2_E1", "SCATTER_GUN_R1_E1", "BREAKER_GUN_R1_E1", "SWIVEL_GUN_R1_E1", "SHOCK_SHELL_R1_E1", "DECK_GUN_R1_E1", "TORPEDO_R1_E1"];

    /// <summary>Off: the ships sail on in silence.</summary>
    internal bool Fires { get; set; } = true;

    /// <summary>Off: nobody hears of anybody.</summary>
    internal bool Tells { get; set; } = true;

    protected override void Begin()
    {
        for (var i = 0u; i < s_weapons.Length; i++)
            TellSkills(i + 1, s_weapons[i]);
        // The own ship creeps ahead, so that the fight stays before it.
        Tell(new ShipStatsData { id = Own, hp = HitPoints, speed = 0.25f, agility = 1, turret_angular_velocity = 3, max_turret_angular_velocity = 3 });
    }

    internal override void Close()
    {
        Input.TellKey(Key.W, false);
        foreach (var shot in Engine.Scenes.FindAll<Client.Battle.Combat.Projectile>())
            shot.Object.DestroyNow();
        base.Close();
    }

    protected override void Play()
    {
        Then("battle", Fight, 3);
        Then("in the thick of it", () => { }, 2);
        Then("and on", () => { }, 2);
        Then("silence", () =>
        {
            // Silence comes first, or a new hit could follow the repair. A positive amount heals,
            // here by a ship's whole strength; the wounds in Fight are negative.
            Fires = Tells = false;
            for (var ship = 1u; ship <= 10; ship++)
                TellHit(ship, HitPoints);
        }, 5);
        Then("what is repaired smokes no more", () =>
        {
            if (Engine.Scenes.FindAll<Particles>().Find(p => p.Object.Parent!.Name.StartsWith("Damage", StringComparison.Ordinal)) is { } left)
                throw new InvalidOperationException($"{left.Object.Path} is still there");
        });
    }

    internal void Fight()
    {
        TellPhase(Phase.BATTLE, 290);
        // Some have suffered already, and show it.
        foreach (var (ship, left) in ((uint, float)[])[(3, 0.6f), (4, 0.35f), (7, 0.3f), (9, 0.15f)])
            TellHit(ship, (int)((left - 1) * HitPoints));
        InstanceController.Instance!.StartRoutine(new Fleet(this).Sail());
        Input.TellKey(Key.W, true);
    }

    /// <summary>Says what the server would of ships that sail in circles and never stop firing.</summary>
    private sealed class Fleet(FullFire battle)
    {
        private const float Radius = 2.2f, Speed = 1.3f, Hit = 0.4f;

        /// <summary>
        /// When each ship may fire next, in game time, at the index of her id less one.
        /// </summary>
        private readonly double[] m_ready = new double[s_weapons.Length];
        /// <summary>
        /// A fixed seed gives the same row of numbers on each run.
        /// </summary>
        private readonly Random m_dice = new(4);
        private Dictionary<uint, Vector3>? m_middles;
        private double m_nextUpdate, m_nextHit, m_start;
        private uint m_activations;

        private static InstanceController Instance => InstanceController.Instance!;

        public IEnumerator Sail()
        {
            while (true)
            {
                Step();
                yield return null;
            }
        }

        private void Step()
        {
            // Taken once, on the first step, while the ships are still where they began. Read
            // later, the middles would wander along with the ships.
            m_middles ??= Instance.Boats.ToDictionary(b => b.Key, b => b.Value.Transform.Position);
            if (m_start == 0)
            {
                m_start = GameTime.Time;
                // No two captains pull their first trigger in the same frame.
                for (var i = 0; i < m_ready.Length; i++)
                    m_ready[i] = m_start + i * 0.15;
            }
            // Without Tells nothing at all goes out, shots and hits included; without Fires the
            // ships still sail.
            if (!battle.Tells)
                return;
            if (GameTime.Time >= m_nextUpdate)
            {
                // Movement is told about ten times a second, not on each frame.
                m_nextUpdate = GameTime.Time + 0.1;
                foreach (var (id, middle) in m_middles)
                {
                    if (id != Own)
                        Sail(id, middle);
                }
            }
            if (!battle.Fires)
                return;
            foreach (var boat in Instance.Boats.Values)
                Fire(boat);
            if (GameTime.Time < m_nextHit)
                return;
            m_nextHit = GameTime.Time + Hit;
            // The upper bound is exclusive, so this gives 1 to 10.
            var hit = (uint)m_dice.Next(1, s_weapons.Length + 1);
            // The amount is either -500 or 200, a wound or a repair. Ships 6 to 10 have it from
            // the own ship, the others from ship 7, and the last flag is set one time in four.
            battle.TellHit(hit, m_dice.Next(2) * 700 - 500, hit > 5 ? Own : 7, m_dice.Next(4) == 0);
        }

        private void Sail(uint id, Vector3 middle)
        {
            // Adding the id puts the ships one radian apart on their circles, so they do not sail
            // in step. The velocity below is the exact change of this place, along the heading.
            var turn = (float)(GameTime.Time - m_start) * Speed / Radius + id;
            var (sin, cos) = MathF.SinCos(turn);
            var place = middle + new Vector3(-cos, 0, sin) * Radius;
            var enemy = Target(id).Transform.Position - place;
            battle.Tell(new PhysUpdate
            {
                object_id = id,
                position = new Proto.Vector3 { x = place.X, z = place.Z },
                velocity = new Proto.Vector3 { x = sin * Speed, z = cos * Speed },
                orientation = turn,
                angular_velocity = Speed / Radius,
                timestamp = battle.FrameIn(0),
                turret_orientation = MathF.Atan2(enemy.X, enemy.Z),
                turret_pitch = 0.1f,
            });
        }

        /// <summary>
        /// Fixed pairs across the two sides: 1 and 6, 2 and 7, up to 5 and 10, each the other's
        /// target.
        /// </summary>
        private static Boat Target(uint id) => Instance.Boats[id <= 5 ? id + 5 : id - 5];

        private void Fire(Boat boat)
        {
            // A ship without a turret keeps her ready time and so tries again on the next frame.
            if (GameTime.Time < m_ready[boat.ObjectId - 1] || boat.CurrentTurret is not { } turret)
                return;
            // Up to 1 off the target each way in X and Z, so that not all shots land on the same
            // spot.
            var target = Target(boat.ObjectId).TargetPos() + new Vector3(m_dice.NextSingle() - 0.5f, 0, m_dice.NextSingle() - 0.5f) * 2;
            if (boat.ObjectId == Own)
            {
                Aiming.Instance!.Fire();
                m_ready[0] = GameTime.Time + 0.5;
                return;
            }
            var skill = SkillController.Instance!.Skills[boat.Player.ID][0];
            // A weapon without a shot cooldown of its own uses the skill's, but waits 3 seconds at
            // most: 8 becomes 3.
            m_ready[boat.ObjectId - 1] = GameTime.Time + (skill.Static.ShotCooldown ?? MathF.Min(skill.Dynamic.cooldown, 3));
            var muzzle = turret.ShootingPos.Transform.Position;
            skill.CalculateProjectileFiringVector(muzzle, target, out var velocity);
            var message = new ItemActivate
            {
                player_id = boat.Player.ID,
                skill_index = 0,
                timestamp = battle.FrameIn(0),
                position = new Proto.Vector3 { x = muzzle.X, y = muzzle.Y, z = muzzle.Z },
                velocity = new Proto.Vector3 { x = velocity.X, y = velocity.Y, z = velocity.Z },
                gravity = skill.Gravity,
                activation_sequence = ++m_activations,
            };
            for (var i = 0; i < skill.Dynamic.projectile_count; i++)
                message.angles.Add((i - (skill.Dynamic.projectile_count - 1) / 2f) * 0.06f);
            battle.Tell(message);
        }
    }
}
