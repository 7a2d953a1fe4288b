/*
 * Checks how shell trails and ship wakes grow with movement and vanish with time. The loop runs at
 * 30 frames a second and the tests move the objects themselves, so the number of points or
 * segments can be worked out from frames and distances. A simple clock tied to game time takes the
 * place of a server connection.
 */
using System.Numerics;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Battle.SeaEffects;
using Zorth.Engine;

namespace Zorth.Client.Tests;

public sealed class EffectTests : IDisposable
{
    private sealed class Clock : IConnectionClock
    {
        /// <summary>
        /// Game time in microseconds, plus one, so it is 1 and not 0 at the very start.
        /// </summary>
        public long ConnectionLocalClock => (long)(GameTime.Time * 1e6) + 1;
        public long FrameFixedConnectionLocalClock => ConnectionLocalClock;
        public long LocalToRemote(long localClock) => localClock;
        public long ConnectionClockToInstanceClock(long remoteClock) => remoteClock;
        /// <summary>
        /// Whole microseconds at 30 frames a second: frame 1 is at 33,333 and frame 30 at
        /// 1,000,000.
        /// </summary>
        public Frame MakeFrame(uint frame) => new(frame, SyncedTime.FromRemoteClock(frame * 1_000_000L / 30));
    }

    private readonly HeadlessLoop m_loop = new(frameSeconds: 1 / 30f);

    public EffectTests() => SyncedTime.Connection = new Clock();

    public void Dispose()
    {
        SyncedTime.Connection = null;
        m_loop.Dispose();
    }

    [Fact]
    public void ATrailIsDrawnWhileItLivesAndOutlivesItsShell()
    {
        // Copied outside the scene, so the projectile can be switched off before its first frame.
        var shot = Content.Load<SceneObject>("projectiles/Shell")!.CopyDetached();
        // The test moves it.
        var projectile = shot.Require<Projectile>();
        projectile.Enabled = false;
        Engine.Scenes.Add(shot);
        var trail = shot.Find("Trail")!.Require<CannonTrail>();
        void Fly(int frames)
        {
            for (var i = 0; i < frames; i++)
            {
                projectile.VisiblePart.Transform.Position += new Vector3(0, 0, 0.5f);
                m_loop.Step();
            }
        }
        Fly(1);
        Assert.Empty(trail.Drawn);
        Fly(4);
        Assert.Equal(5, trail.Drawn.Count);
        Assert.Equal(0, trail.Drawn[^1].Colour.A);
        Assert.True(trail.Drawn[0].Width > trail.Drawn[^1].Width);
        // A point lives for 0.51 s; the one after the last is the ribbon's end.
        Fly(40);
        // At 30 frames a second, points aged 0 to 15 frames are within 0.51 s, as 15 frames take
        // 0.5 s. Those 16 and the ribbon's end make 17.
        Assert.Equal(17, trail.Drawn.Count);
        Assert.Equal(0.25f, trail.Drawn[^1].Width / trail.Drawn[0].Width, 0.05f);

        projectile.Remove();
        // The newest point still has its 0.51 s to live, so the trail lasts past 0.45 s and is
        // gone by 0.55 s.
        m_loop.Run(0.45);
        Assert.True(trail.IsAlive());
        m_loop.Run(0.1);
        Assert.False(trail.IsAlive());
    }

    [Fact]
    public void AWakeGrowsWithTheWayAndFadesWithTime()
    {
        var ship = SceneObject.Create("Ship");
        var wake = ship.AddComponent<ShipWake>();
        void Sail(float distance)
        {
            ship.Transform.Position += new Vector3(0, 0, distance);
            m_loop.Step();
        }
        // Gives the wake a frame at the starting place before the ship moves.
        m_loop.Step();
        for (var i = 0; i < 12; i++)
            Sail(0.11f);
        // Every third frame passes the spacing.
        Assert.Equal(4, wake.VisibleSegments);
        // One long move adds a single segment, however many spacings it covers.
        Sail(1);
        Assert.Equal(5, wake.VisibleSegments);
        m_loop.Run(5);
        Assert.Equal(0, wake.VisibleSegments);
        Sail(0.31f);
        Assert.Equal(1, wake.VisibleSegments);
    }
}
