/*
 * Checks the calculations behind the battle display by calling its static helpers directly, with
 * no scene or running battle. Most cases sit on a border: negative time, a value past its cap, a
 * missing or empty team, a span of no length, a click between or beyond the rings.
 */
using Zorth.Client.Battle.Hud;
using Zorth.Client.Battle.Sim;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Vector2 = System.Numerics.Vector2;

namespace Zorth.Client.Tests;

public class HudTests
{
    /// <summary>
    /// The sign of the seconds is dropped, so -3 reads 0:03, and the plus comes from the overtime
    /// flag alone.
    /// </summary>
    [Theory]
    [InlineData(75, true, "+1:15")]
    [InlineData(9, false, "0:09")]
    [InlineData(-3, false, "0:03")]
    public void TheClockCountsMinutesAndSeconds(int seconds, bool overtime, string shown) => Assert.Equal(shown, ArenaClock.Format(seconds, overtime));

    /// <summary>
    /// Digits after the second are cut off, and 150 is held at 99.99 so that the text keeps its
    /// width.
    /// </summary>
    [Theory]
    [InlineData(9.999f, "9.99")]
    [InlineData(12.345f, "12.34")]
    [InlineData(150, "99.99")]
    [InlineData(8, "8.00")]
    public void SpeedsAreCutNotRounded(float speed, string shown) => Assert.Equal(shown, Speedometer.FloatToStringTwoDecimals(speed));

    [Fact]
    public void ShipsStandInTheOrderOfTheirCaptains()
    {
        static ArenaInfo.Team Side(params (uint Infamy, uint Level)[] captains)
        {
            var team = new ArenaInfo.Team();
            team.players.AddRange(captains.Select(c => new ArenaInfo.Player { infamy = c.Infamy, captain_level = c.Level }));
            return team;
        }
        // A team's number is its index here; team 0 is empty and has no captains.
        ArenaInfo.Team[] teams = [Side(), Side((1, 1)), Side((900, 12), (900, 8), (500, 30))];
        // Higher infamy comes first, and the two captains with 900 are ordered by level, upwards
        // here and downwards in the next call. There the last flag makes team 1 yield the ships of
        // team 2.
        Assert.Equal([8u, 12, 30], ArenaShipList.Sorted(teams, 2, false, false).Select(p => p.captain_level));
        Assert.Equal([12u, 8, 30], ArenaShipList.Sorted(teams, 1, false, true).Select(p => p.captain_level));
        // A team number beyond the list gives an empty result and no exception.
        Assert.Empty(ArenaShipList.Sorted(teams, 7, true, false));
    }

    /// <summary>
    /// The radii 110, 265, 430 and 620 bound three rings of 2, 4 and 5 fields, numbered through as
    /// 0-1, 2-5 and 6-10. A click at distance 300 is in the second ring, so its fields start at 2.
    /// The points lie just off the axes, which keeps them off the border between two fields.
    /// </summary>
    [Theory]
    [InlineData(0, 50, null)]       // on the button
    [InlineData(-1, 150, 0)]        // up: the first of the inner ring
    [InlineData(-150, 1, 1)]        // left: its last
    [InlineData(-1, 300, 2)]        // up: the first of the outer ring
    [InlineData(-300, 1, 5)]
    [InlineData(-1, 500, 10)]       // players count the other way round
    [InlineData(-500, 1, 6)]
    [InlineData(-700, 1, null)]     // beyond every ring
    public void AWheelFieldIsFoundByRingAndAngle(float x, float y, int? field) =>
        Assert.Equal(field, FleetCommandSelection.GetSelectedIndex(new Vector2(x, y), 110, 265, 430, 620, 2, 4, 5));

    [Fact]
    public void CallsSayWhomTheyAreAbout()
    {
        var (me, you) = (new InstanceController.Player(), new InstanceController.Player());
        // Another player as target adds the suffix _TARGET, while the sender as his own target
        // gives HELP_ME. The last flag turns capturing into protecting.
        Assert.Equal("FLEET_COMMAND_ATTACK_TARGET", FleetCommandMessage.GetTextID(me, you, Emote.Action.ATTACK, false));
        Assert.Equal("FLEET_COMMAND_HELP_ME", FleetCommandMessage.GetTextID(me, me, Emote.Action.HELP, true));
        Assert.Equal("FLEET_COMMAND_CAPTURE_PROTECT", FleetCommandMessage.GetTextID(me, null, Emote.Action.CAPTURE, true));
        Assert.Equal("FLEET_COMMAND_CAPTURE_PROTECT_TARGET", FleetCommandMessage.GetTextID(me, you, Emote.Action.CAPTURE, true));
        Assert.Equal("FLEET_COMMAND_CAPTURE", FleetCommandMessage.GetTextID(me, null, Emote.Action.CAPTURE, false));
    }

    [Fact]
    public void SharesStayBetweenNothingAndAll()
    {
        // The arguments are start, end and now. Without an end the share stays 1, a span of no
        // length gives 0 instead of a division by zero, and 125 between 100 and 200 leaves 75 of
        // 100.
        Assert.Equal(1, BuffIcon.FractionLeft(10, null, 500));
        Assert.Equal(0, BuffIcon.FractionLeft(10, 10, 10));
        Assert.Equal(0.75f, BuffIcon.FractionLeft(100, 200, 125));
        Assert.Equal(0, BuffIcon.FractionLeft(100, 200, 900));
        // At home nothing of the way is done, at the far base's rim all of it.
        Assert.Equal(0, FlagProgress.ShareOfWay(new Vector2(0, 0), new Vector2(40, 0), 3, 37));
        Assert.Equal(1, FlagProgress.ShareOfWay(new Vector2(37, 0), new Vector2(40, 0), 3, 37));
        Assert.Equal([1, 0.93f, 0.87f, 0.75f], new[] { 10f, 20, 25, 40 }.Select(PlayerIndicators.ScaleAt));
    }

    /// <summary>
    /// Without a store there is no shield, whatever the cap; a store without a cap counts as 255.
    /// </summary>
    [Theory]
    [InlineData(null, null, 0)]
    [InlineData(0.3f, null, 255)]
    [InlineData(0.3f, 40f, 40)]
    public void AShieldWithoutACapHoldsTheUsualAmount(float? store, float? cap, float most) =>
        Assert.Equal(most, ChargeBackShieldDisplay.EffectiveChargeBackCap(new ItemRow { ChargeBackStore = store, ChargeBackCap = cap }));
}
