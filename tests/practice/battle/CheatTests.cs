/*
 * Plays a dishonest client in a Deathmatch whose other ships stand idle, and checks that the
 * server's ship and shots keep to the rules. The constructor arms the player, hands the battle to
 * session and server and stops at ShowMap, so a test begins in the opening phase and runs 8
 * seconds itself before anyone may move or fire. Claim and Shot send the false words, and the
 * assertions read the server's own state instead of an answer.
 */
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice.Tests;

/// <summary>A client that cheats wherever the server could take its word.</summary>
public sealed class CheatTests : IDisposable
{
    private readonly Player m_player = new Player().InHarbour();
    private readonly BattleMap m_battle;

    public CheatTests()
    {
        m_battle = new BattleMap(m_player.Session, m_player.Session.Get<Events>().MapsFor(BattleRules.Deathmatch)[0], BattleRules.Deathmatch);
        foreach (var other in m_battle.Match.Fighters)
            other.Bot = null;
        // Eight shots, a fifth of a second apart.
        var me = m_battle.Player;
        me.Fitting = new Fitting(me.Fitting.Ship, 1, [InventoryItem.AtLevel(BaseItemRow.GetRow<ItemRow>("RATTLE_GUN_R1_E1")!, 1, 0)]);
        // Equip brings the new fitting onto the ship that exists already, before the battle is
        // shown to the player.
        me.Equip(me.Ship!, m_battle.Match.Tables);
        m_player.Session.MoveToMap(m_battle);
        m_player.Server.Add(m_battle);
        m_player.Get<LoadMap>();
        m_player.Send(new MapReady());
        m_player.Get<ShowMap>();
    }

    public void Dispose() => m_player.Dispose();

    private ServerShip Ship => m_battle.Player.Ship!;

    /// <summary>Where the ship is, as the client would like it.</summary>
    private void Claim(Vector3 place, float pace = 0)
    {
        var way = Ship.State.MovementVector * pace;
        m_player.Send(new PhysUpdate
        {
            position = new Proto.Vector3 { x = place.X, y = place.Y, z = place.Z },
            orientation = Ship.State.Orientation,
            velocity = new Proto.Vector3 { x = way.X, z = way.Z },
        }, Channel.Semantic.Physics);
    }

    /// <summary>In steps of any length, after each refusal from wherever the server has put the ship.</summary>
    [Theory]
    [InlineData(0.09f)]
    [InlineData(0.4f)]
    [InlineData(1.2f)]
    [InlineData(2.4f)]
    public void NobodyGetsFartherThanTheShipSails(float step)
    {
        var start = Ship.State.Position;
        for (var i = 0; i < 60; i++)
        {
            Claim(Ship.State.Position + Ship.State.MovementVector * step);
            m_player.Run(1 / 30.0);
        }
        // Sixty claims in the opening phase mustn't move the ship at all.
        Assert.Equal(start, Ship.State.Position);
        m_player.Run(8);
        // 150 steps are 5 seconds, so a step of 0.09 claims 2.7 units a second and one of 2.4
        // claims 72. The limit below is 30 per cent over the ship's speed plus 2.5 units: at a
        // speed of 2 that is 5 * 2 * 1.3 + 2.5 = 15.5.
        for (var i = 0; i < 150; i++)
        {
            Claim(Ship.State.Position + Ship.State.MovementVector * step, Ship.Stats.Speed);
            m_player.Run(1 / 30.0);
        }
        Assert.InRange(Vector3.Distance(start, Ship.State.Position), 0, 5 * Ship.Stats.Speed * 1.3f + 2.5f);
    }

    [Fact]
    public void ASilenceEarnsTheWayOfItsTimeOnce()
    {
        m_player.Run(8);
        // An honest word starts the silence, so the time earned is the four seconds after it.
        Claim(Ship.State.Position);
        m_player.Run(4);
        var (start, ahead) = (Ship.State.Position, Ship.State.MovementVector);
        // The way of five seconds and 3 units more can't be earned in four, and it is refused
        // whole, not cut down to what was possible.
        Claim(start + ahead * (5 * Ship.Stats.Speed + 3));
        m_player.Run(0.1);
        Assert.Equal(start, Ship.State.Position);
        // The refused word has used up the silence.
        Claim(start + ahead * 3.5f * Ship.Stats.Speed);
        m_player.Run(0.1);
        Assert.Equal(start, Ship.State.Position);
        m_player.Run(4);
        Claim(start + ahead * 3.5f * Ship.Stats.Speed);
        m_player.Run(0.1);
        Assert.InRange(Vector3.Distance(start, Ship.State.Position), 3.4f * Ship.Stats.Speed, 4 * Ship.Stats.Speed);
        start = Ship.State.Position;
        // The same claim a moment later finds its time already spent.
        Claim(start + ahead * 3.5f * Ship.Stats.Speed);
        m_player.Run(0.1);
        Assert.InRange(Vector3.Distance(start, Ship.State.Position), 0, 0.5f);
    }

    private ItemActivate Shot(float height) => new()
    {
        skill_index = 0,
        timestamp = m_battle.Match.Frame,
        position = new Proto.Vector3 { x = Ship.State.Position.X, y = height, z = Ship.State.Position.Z },
        velocity = new Proto.Vector3 { x = m_battle.Player.Skills[0].Speed, y = 1 },
        gravity = -0.1f,
    };

    [Fact]
    public void NoShipFlies()
    {
        m_player.Run(8);
        Claim(Ship.State.Position with { Y = 9 });
        m_player.Run(0.1);
        m_player.Send(Shot(10));
        m_player.Run(0.1);
        Assert.Equal(0, Ship.State.Position.Y);
        // The shot is still made, but it starts near the water and not at the claimed height of
        // 10.
        Assert.InRange(Assert.Single(m_battle.Match.Shots).Origin.Y, -1, 2);
    }

    [Fact]
    public void WhoFiresALittleEarlyEachTimeGainsNoShot()
    {
        m_player.Run(8);
        var gun = m_battle.Player.Skills[0];
        var begin = m_battle.Match.Frame;
        for (var i = 0; i < 30 * 20; i++)
        {
            // Fires three frames, a tenth of a second, before the gun is ready.
            if (m_battle.Match.Frame + 3 >= gun.ReadyAt)
                m_player.Send(Shot(0.5f));
            m_player.Run(1 / 30.0);
        }
        // Counts the frames of a whole clip: eight shots six frames apart make 7 * 6 = 42, plus
        // the cooldown. The upper bound is the elapsed time at that rate and one clip more for the
        // start; the lower one proves that the gun does fire.
        var clip = ServerSkill.ToFrames(gun.ShotCooldown) * (gun.ClipSize!.Value - 1) + ServerSkill.ToFrames(gun.Cooldown);
        Assert.InRange(m_battle.Player.UsesBySkill[gun.Row.ID], 16, (m_battle.Match.Frame - begin) * (float)gun.ClipSize / clip + gun.ClipSize.Value);
    }
}
