/*
 * Introduces the player to the client on entering the harbour: first the player's own data, then
 * the join, then one boat that belongs to the player. MakeSelf builds the first of these from the
 * profile and is public so that others can use it with another team. Nothing is stored here.
 */
using Zorth.Proto;

namespace Zorth.Practice;

/// <summary>Tells the client who the player is, and shows the player and the active ship in the harbour.</summary>
[HubOrder(HubStep.Presence)]
public sealed class Presence : Feature
{
    private const uint ShipId = 1;

    protected internal override void EnterHub()
    {
        var me = Account.Get<Profile>();
        Session.SendSelf(MakeSelf());
        // Without a PremiumUntil the comparison is false, so premium is off.
        Send(new Join { client_id = me.UserId, username = me.Name, xp = me.Xp, team = 1, premium = me.PremiumUntil > UtcNow });
        Send(new NewBoat
        {
            object_id = ShipId,
            client_id = me.UserId,
            boat_item = 100001,
            position = new Vector3(),
            health = 1000,
            hitbox = new AABB3 { centre = new Vector3(), extent = new Vector3 { x = 1, y = 1, z = 3 } },
        });
    }

    /// <summary>What every map tells the player of itself; the clock is set when it is sent.</summary>
    public Self MakeSelf(uint team = 1)
    {
        var me = Account.Get<Profile>();
        var self = new Self
        {
            client_id = me.UserId,
            username = me.Name,
            xp = me.Xp,
            team = team,
            country = me.Country,
            badge = me.Badge,
            player_tag = me.Tag,
            casual_match_count = me.CasualMatches,
            casual_match_last_play_time = me.CasualPlayedAt,
            ranked_match_count = me.RankedMatches,
            ranked_match_last_play_time = me.RankedPlayedAt,
            ffa_match_count = me.FreeForAllMatches,
            ffa_match_last_play_time = me.FreeForAllPlayedAt,
        };
        // A player without a rating sends none, which differs from a rating of 0.
        if (me.Infamy is { } infamy)
            self.infamy = infamy;
        // True only when PremiumUntil has a value, so it can be read below. Once premium has run
        // out, neither its end nor its level is sent.
        if (me.PremiumUntil > UtcNow)
        {
            self.premium_expires_at = Session.FrameAt(me.PremiumUntil.Value);
            self.premium_level = me.PremiumLevel;
        }
        return self;
    }
}
