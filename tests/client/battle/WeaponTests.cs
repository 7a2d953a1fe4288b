/*
 * Tests ballistics, ship hits, ammunition, cooldowns and turret aiming without a server. Time
 * comes from a hand-driven Clock that the constructor installs as SyncedTime.Connection, so a test
 * moves a cooldown on by adding to Frame. Tests that need skills or configuration swap in small
 * static tables. Dispose puts the earlier tables back and removes the clock, which keeps one
 * test's static state out of the next.
 */
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Motion;
using Zorth.Rules.Shots;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Client.Tests;

public sealed class WeaponTests : IDisposable
{
    /// <summary>Time that stands until it is told to go.</summary>
    private sealed class Clock : IConnectionClock
    {
        /// <summary>
        /// Thirty frames fill 1,000,000 clock units. Adding 6 therefore passes 0.2 seconds, and
        /// adding 60 passes 2 seconds.
        /// </summary>
        public uint Frame = 100;

        // A little into the frame: what rounding makes of its very beginning doesn't matter here.
        public long ConnectionLocalClock => Frame * 1_000_000L / 30 + 5000;
        public long FrameFixedConnectionLocalClock => ConnectionLocalClock;
        /// <summary>
        /// Local, remote and instance time are the same here, so no offset enters the cooldown
        /// figures.
        /// </summary>
        public long LocalToRemote(long localClock) => localClock;
        public long ConnectionClockToInstanceClock(long remoteClock) => remoteClock;
        public Frame MakeFrame(uint frame) => new(frame, SyncedTime.FromRemoteClock(frame * 1_000_000L / 30));
    }

    private readonly Clock m_clock = new();
    private readonly HeadlessLoop m_loop = new();
    /// <summary>
    /// Taken when the test object is made, before the test body can replace a table. The references
    /// are kept, so tests must assign new tables and not change these.
    /// </summary>
    private readonly (DataTable<SkillRow>, DataTable<EffectRow>, DataTable<ConfigRow>) m_tables = (StaticData.Skills, StaticData.Effects, StaticData.Config);

    public WeaponTests() => SyncedTime.Connection = m_clock;

    public void Dispose()
    {
        SyncedTime.Connection = null;
        (StaticData.Skills, StaticData.Effects, StaticData.Config) = m_tables;
        m_loop.Dispose();
    }

    private static SkillRow Row(SkillAiming.Type aiming, float height = 3, float nearest = 0) =>
        new() { ID = "GUN", SkillID = 1, Aiming = aiming, ArcHeight = height, MinRange = nearest };

    [Theory]
    [InlineData(SkillAiming.Type.LOW_ARC, 8, 0.5f, true)]
    [InlineData(SkillAiming.Type.CONE, 15, 0, true)]
    [InlineData(SkillAiming.Type.HIGH_ARC, 12, 1, true)]
    [InlineData(SkillAiming.Type.LINE, 9, -2, true)]
    [InlineData(SkillAiming.Type.LOW_ARC, 20, 0, false)]
    [InlineData(SkillAiming.Type.HIGH_ARC, 20, 0, false)]
    public void ShotsMeetWhatIsInReach(SkillAiming.Type aiming, float distance, float rise, bool inReach)
    {
        // The factors 0.6 and 0.8 form a unit direction, so the horizontal distance equals the
        // parameter exactly while the shot runs along neither axis.
        var (from, to) = (new Vector3(1, 0.5f, 2), new Vector3(1 + distance * 0.6f, 0.5f + rise, 2 + distance * 0.8f));
        var gravity = 0f;
        // The 16 is the reach: targets at 8 to 15 can be hit, those at 20 cannot, whatever the
        // aiming type.
        Assert.Equal(inReach, Ballistics.Aim(Row(aiming), 10, 16, 2, from, to, out var velocity, ref gravity));
        // Samples the flight every hundredth of a second up to 3.99 seconds and keeps the closest
        // approach. This checks the returned velocity and gravity themselves and not just the
        // returned bool.
        var nearest = Enumerable.Range(0, 400).Min(i => Vector3.Distance(to, Ballistics.Position(i / 100f, from, velocity, gravity)));
        Assert.Equal(inReach, nearest < 0.15f);
    }

    [Fact]
    public void AMortarKeepsItsLeastDistance()
    {
        var gravity = 0f;
        Ballistics.Aim(Row(SkillAiming.Type.HIGH_ARC, 9, 8), 0, 28, 2, Vector3.Zero, new Vector3(0, 0, 3), out var velocity, ref gravity);
        // The target is only 3 away but MinRange is 8, so after the 2 seconds of flight the shell
        // is at z = 8.
        Assert.Equal(8, Ballistics.Position(2, Vector3.Zero, velocity, gravity).Z, 0.01f);
    }

    /// <summary>Speed, seconds of flight, distance of the target.</summary>
    [Theory]
    [InlineData(SkillAiming.Type.LOW_ARC, 10, 0, 0)]
    [InlineData(SkillAiming.Type.CONE, 0, 0, 5)]
    [InlineData(SkillAiming.Type.LOW_ARC, 0, 0, 0)]
    [InlineData(SkillAiming.Type.HIGH_ARC, 0, 2, 0)]
    [InlineData(SkillAiming.Type.HIGH_ARC, 0, 0, 5)]
    public void AShotThatCantBeFalls(SkillAiming.Type aiming, float speed, float flight, float distance)
    {
        var gravity = 0f;
        // Each case lacks something the solution needs, such as speed, flight time or distance.
        // Aim must then return false with no velocity, yet still give a finite downward gravity,
        // so the shot drops instead of carrying NaN along.
        Assert.False(Ballistics.Aim(Row(aiming), speed, 16, flight, Vector3.One, Vector3.One + new Vector3(0, 0, distance), out var velocity, ref gravity));
        Assert.Equal(Vector3.Zero, velocity);
        Assert.True(float.IsFinite(gravity) && gravity < 0, $"{gravity}");
    }

    [Fact]
    public void ThreeShotsSpreadToBothSidesAndTwoToOne()
    {
        var row = new SkillRow { AimingSpread = 20 };
        // A spread of 20 covers 10 degrees to each side: indices 0, 1 and 2 give -10, 0 and 10.
        Assert.Equal([-10, 0, 10], Enumerable.Range(0, 3).Select(i => Ballistics.SpreadAngle(row, i, Random.Shared)));
        Assert.Equal(Vector3.UnitX, Ballistics.Turn(Vector3.UnitZ, MathF.PI / 2), (a, b) => Vector3.Distance(a, b) < 1e-5f);
    }

    /// <summary>A ship of 1 by 2 at x = 3 whose bow points along its heading.</summary>
    [Theory]
    [InlineData(0, 0, 0, 0.5f)]
    [InlineData(0, 0.9f, 0, 0.5f)]
    [InlineData(90, 0.9f, 0, null)]
    [InlineData(90, 0.9f, 0.5f, 0.4f)]
    [InlineData(0, 0, -1, 0.5f)]
    public void AShotMeetsTheHitBoxWhereTheShipLies(float heading, float z, float radius, float? share)
    {
        var ship = new PhysicsState { Position = new Vector3(3, 0, 0), Orientation = heading * MathF.PI / 180 };
        // The box takes half extents. At heading 0 it spans x from 2.5 to 3.5, so a shot from x =
        // 2 to 3 meets it at share 0.5. At heading 90 it spans z only from -0.5 to 0.5, so a thin
        // shot at z = 0.9 misses, while one of radius 0.5 bridges the gap of 0.4. A radius of -1
        // gives the same answer as 0.
        var met = ShotHits.FindShipHit(new Vector3(2, 0, z), new Vector3(3, 0, z), radius, ship, new HitBox(Vector3.Zero, new Vector3(0.5f, 0.5f, 1)));
        Assert.Equal(share == null, met == null);
        // With a radius the contact may come anywhere before the given share, so only the upper
        // bound is strict.
        if (met is { } at)
            Assert.InRange(at, radius > 0 ? 0 : share!.Value - 0.01f, share!.Value + 0.01f);
    }

    /// <summary>
    /// Builds a skill with a clip of 3, 0.2 seconds between shots and 2 seconds of reload. The row
    /// must be in the static table and processed before the Skill with the matching id 1 is made.
    /// Each call replaces the whole table.
    /// </summary>
    private static Skill Clip(bool? reloadsOnRelease)
    {
        StaticData.Skills = new DataTable<SkillRow>(null);
        StaticData.Skills.Data.Add(new SkillRow { ID = "GUN", SkillID = 1, ClipSize = 3, ShotCooldown = 0.2f, ReloadOnRelease = reloadsOnRelease });
        SkillRow.PostProcess(StaticData.Skills);
        return new Skill(new SkillData { skill_id = 1, player_id = 1, cooldown = 2 });
    }

    [Fact]
    public void TheLastShotOfAClipBeginsTheReload()
    {
        var skill = Clip(null);
        void Shoot() => skill.UseAmmo(m_clock.MakeFrame(m_clock.Frame), null);
        Shoot();
        Assert.Equal((2u, 2u, 0), (skill.ShotsRemaining(), skill.VisualShotsRemaining(), skill.VisualCooldown()));
        Assert.Equal(1, skill.TotalCooldown());
        m_clock.Frame += 3;
        // Three frames are 0.1 of the 0.2 seconds between shots, so half of the cooldown is left.
        Assert.Equal(0.5f, skill.TotalCooldown(), 0.01f);
        Shoot();
        Shoot();
        // Full again at once, but not to be seen before the reload has ended.
        Assert.Equal((3u, 0u, 1), (skill.ShotsRemaining(), skill.VisualShotsRemaining(), skill.VisualCooldown()));
        // The message arrives in the frame in which the reload began, and its count of 1 is not
        // taken over. The same message after the 60 frames of reload is.
        skill.OnAmmo(m_clock.MakeFrame(m_clock.Frame), new Ammo.SkillAmmo { ammo = 1 });
        Assert.Equal(3u, skill.ShotsRemaining());
        m_clock.Frame += 60;
        Assert.Equal((3u, 0), (skill.VisualShotsRemaining(), skill.TotalCooldown()));
        skill.OnAmmo(m_clock.MakeFrame(m_clock.Frame), new Ammo.SkillAmmo { ammo = 1 });
        Assert.Equal(1u, skill.ShotsRemaining());
    }

    [Fact]
    public void AClipThatIsFilledOnReleaseGoesOnEmpty()
    {
        var skill = Clip(true);
        // Two more uses than the clip holds: the unsigned count must stop at 0 and not wrap round.
        for (var i = 0; i < 5; i++)
            skill.UseAmmo(m_clock.MakeFrame(m_clock.Frame), null);
        Assert.Equal((0u, 1), (skill.ShotsRemaining(), skill.VisualCooldown()));
        m_clock.Frame += 6;
        // Six frames end the pause between shots, but the reload display stays at 1 because the
        // clip is still empty.
        Assert.Equal((0, 1), (skill.TotalCooldown(), skill.VisualCooldown()));
    }

    [Fact]
    public void ThePauseAfterAShotSparesTheClipThatMadeIt()
    {
        StaticData.Config = new DataTable<ConfigRow>(null);
        StaticData.Config.Data.Add(new ConfigRow { Key = "GLOBAL_COOLDOWN", FloatVal = 9 });
        // Both skills carry the same id, so the pause cannot tell them apart by id alone.
        var (own, other) = (Clip(null), Clip(null));
        var pause = new SkillSystem.GlobalCooldown();
        PlayedMap.CurrentMap = new LoadMap { arena_info = new ArenaInfo { arena_rules = new ArenaRules { global_cooldown = 15 } } };
        pause.SetGlobalCooldownFromBegin(m_clock.Frame, own);
        m_clock.Frame += 5;
        Assert.Equal(0, pause.GetGlobalCooldown(own));
        // The arena's 15 frames win over the configured 9: after 5 of them 10 / 15 is left, where
        // the configured value would give 4 / 9.
        Assert.Equal(2 / 3f, pause.GetGlobalCooldown(other), 0.01f);
        // One that has not begun yet holds nobody up.
        pause.SetGlobalCooldownFromBegin(m_clock.Frame + 10, null);
        Assert.Equal(0, pause.GetGlobalCooldown(other));
        // Dispose does not restore the current map, so the test clears it itself.
        PlayedMap.CurrentMap = null;
    }

    [Theory]
    [InlineData(1, 50)]
    [InlineData(4, 75)]
    [InlineData(9, 100)]
    public void SomeWeaponsNeedRoom(float distance, int percent)
    {
        // Damage climbs in a straight line between the two ranges: at 4, halfway from 2 to 6, it
        // is 0.5 + 0.5 * 0.5, or 75 percent.
        Assert.Equal(percent, OffsetAiming.DamageAt(distance, new SkillRow { MinRangeDamage = 0.5f, MinDamageRange = 2, FullDamageRange = 6 }));
        // Equal ranges leave no slope to divide by. The result is a step, and the distance 4
        // itself already counts as full.
        Assert.Equal(distance >= 4 ? 100 : 50, OffsetAiming.DamageAt(distance, new SkillRow { MinRangeDamage = 0.5f, MinDamageRange = 4, FullDamageRange = 4 }));
    }

    [Fact]
    public void TheAimTurnsNoFasterThanTheGunAndMortarsStayInRange()
    {
        var turned = OffsetAiming.RotateTowards(new Vector3(0, 0, 2), new Vector3(4, 0, 0), 45);
        // Length turns along with direction: 45 of 90 degrees is half the way, so the length is 3,
        // between 2 and 4.
        Assert.Equal(new Vector3(MathF.Sqrt(4.5f), 0, MathF.Sqrt(4.5f)), turned, (a, b) => Vector3.Distance(a, b) < 1e-4f);
        // The offset is added to the distance: 5 + 3 reaches the least range of 8. At the full
        // range of 28 nothing may be added.
        Assert.Equal(3, OffsetAiming.MortarOffset(5, 0, 8, 28), 0.001f);
        Assert.Equal(6.6f, OffsetAiming.MortarOffset(10, 1, 8, 28), 0.001f);
        Assert.Equal(0, OffsetAiming.MortarOffset(28, 1, 8, 28), 0.001f);
        Assert.Equal((50, 25, 25), (OffsetAiming.FieldOfView(50, 9, 20), OffsetAiming.FieldOfView(50, 30, 14), OffsetAiming.FieldOfView(50, 30, 99)));
    }

    /// <summary>
    /// Angles are wrapped, held within 87 degrees of the level and returned from 0 up to 360. So
    /// -90 becomes -87 and is shown as 273, while 380 is just 20.
    /// </summary>
    [Theory]
    [InlineData(90, 87)]
    [InlineData(-90, 273)]
    [InlineData(-30, 330)]
    [InlineData(380, 20)]
    public void BarrelsStayNearTheLevel(float pitch, float shown) => Assert.Equal(shown, Turret.Pitch(pitch), 0.001f);
}
