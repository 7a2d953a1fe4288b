using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Tells the client who the player is, and shows the player and the active ship in the harbour.</summary>
[HubOrder(HubStep.Presence)]
public sealed class Presence : Feature
{
    /// <summary>The object id of the player's ship in the harbour.</summary>
    private const uint ShipId = 1;

    protected internal override void EnterHub()
    {
        var me = Account.Get<ProfileState>();
        Session.SendSelf(MakeSelf());
        var ship = BaseItemRow.GetRow<ShipRow>(me.Ship)!;
        Send(MakeBoat(ShipId, me.UserId, ship, ShipLevelRow.GetLevelsForShip(ship.IDText)[0].HP, new Vector3(), 0));
    }

    /// <summary>Makes the message that adds a ship to the client's map, in the harbour or elsewhere.</summary>
    public static NewBoat MakeBoat(uint objectId, uint clientId, ShipRow ship, uint health, Vector3 position, float heading) => new()
    {
        object_id = objectId,
        client_id = clientId,
        boat_item = ship.ID,
        position = position,
        direction = heading,
        health = (int)health,
        hitbox = new AABB3
        {
            centre = new Vector3(),
            extent = new Vector3 { x = ship.HalfWidth ?? 0.4f, y = 0.5f, z = ship.HalfLength ?? 0.9f },
        },
    };

    /// <summary>Makes the message with the player's own data, for the harbour or another map. <see cref="Session.SendSelf"/> adds clock and premium.</summary>
    public Self MakeSelf(uint team = 1)
    {
        var (me, today) = (Account.Get<ProfileState>(), Account.Get<DailyBattleState>().ForDay(GameDates.DayOf(UtcNow)));
        // The client sets its counts to 0 when this time is more than a day ago, which is so from the next midnight on.
        var midnight = (ulong)GameDates.StartOfDay(today.Day).ToUnixTimeSeconds() - 1;
        var self = new Self
        {
            client_id = me.UserId,
            username = me.Name,
            xp = me.Xp,
            team = team,
            country = me.Country,
            badge = me.Badge,
            player_tag = me.Tag,
            casual_match_count = today.CasualBattles,
            casual_match_last_play_time = midnight,
            ranked_match_count = Account.Get<SeasonState>().Battles,
            ranked_match_last_play_time = me.RankedPlayedAt,
            ffa_match_count = today.FreeForAllBattles,
            ffa_match_last_play_time = midnight,
        };
        if (Session.Privileges is > 0 and var privileges)
            self.privileges = privileges;
        if (me.Infamy is { } infamy)
            self.infamy = infamy;
        return self;
    }

    /// <summary>Adds the player's premium level and its end to the message, if premium is running.</summary>
    internal void SetPremium(Self self)
    {
        if (Account.Get<ProfileState>() is { PremiumUntil: { } end } me && end > UtcNow)
            (self.premium_expires_at, self.premium_level) = (Session.FrameAt(end), me.PremiumLevel);
    }
}
