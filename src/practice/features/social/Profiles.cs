/*
 * Answers the client's requests for a profile or a tag, and keeps the battle totals that the
 * player's own profile shows. Start registers both handlers: a request for the player's own id
 * goes to MakePlayersProfile, which gathers the account's states, while any other id is looked up
 * in World. OnBattleFought adds to CareerState in the account, and MakePlayersProfile reads the
 * totals from there on the next request.
 */
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Practice;

/// <summary>Sends the profiles of captains and of the player, and finds captains by their tags.</summary>
[HubOrder(HubStep.Profiles)]
public sealed class Profiles : Feature
{
    protected internal override void Start()
    {
        On<GetPlayerProfile2>(message =>
        {
            var profile = message.user_id == Account.Get<ProfileState>().UserId ? MakePlayersProfile() : World.Find(message.user_id)?.ToProfile();
            if (profile == null)
            {
                Send(new PlayerProfileGetFailed { user_id = message.user_id });
                return;
            }
            profile.is_blocked = Get<Friends>().IsBlocked(message.user_id);
            Send(profile);
        });
        On<PlayerTagSearch>(message =>
        {
            var result = new PlayerTagSearchResult();
            // A missing tag becomes an empty one, and outer spaces and leading # signs are
            // dropped, so " #AB12 " is looked up as "AB12". The comparisons below are exact,
            // including case.
            var tag = (message.tag ?? "").Trim().TrimStart('#');
            if (tag == Account.Get<ProfileState>().Tag)
                result.user_id = Account.Get<ProfileState>().UserId;
            else if (World.Captains.FirstOrDefault(captain => captain.Tag == tag) is { } captain)
                result.user_id = captain.Id;
            // An answer goes out even when no captain matches; user_id is then left unset.
            Send(result);
        });
    }

    protected internal override void OnBattleFought(Match match, Fighter me)
    {
        var career = Account.Get<CareerState>();
        career.BattlesWon += match.IsWonBy(me) ? 1u : 0;
        career.ShipsSunk += (uint)me.Kills;
    }

    private PlayerProfile2 MakePlayersProfile()
    {
        var (me, career, inventory) = (Account.Get<ProfileState>(), Account.Get<CareerState>(), Get<PlayerInventory>().State);
        var profile = new PlayerProfile2
        {
            user_id = me.UserId,
            name = me.Name,
            captain_level = CaptainCurve.CaptainLevel(me.Xp),
            tag = me.Tag,
            country = me.Country,
            badge = me.Badge,
            battle_count = me.CasualMatches + me.RankedMatches + me.FreeForAllMatches,
            win_count = career.BattlesWon,
            kills = career.ShipsSunk,
            active_ship = (uint)inventory.ActiveShip,
        };
        var fittings = PlayerFitting.OfAllShips(Session);
        // Keeps only items whose context has a fitting; the indexer below would throw for a
        // context without one.
        foreach (var stored in inventory.Items.Where(stored => fittings.ContainsKey(stored.Context)))
        {
            var item = stored.ToMessage();
            if (stored.Index == PlayerInventory.ShipIndex)
                item.power_score = fittings[stored.Context].PowerScore;
            profile.items.Add(item);
        }
        // Infamy of 0 still gets a tier; only null leaves both fields unset.
        if (me.Infamy is { } infamy)
        {
            profile.infamy = infamy;
            profile.league_tier = Leagues.TierOf(infamy).TierID;
        }
        if (Account.Get<SeasonState>().LastInfamy is { } last)
            profile.last_season_infamy = last;
        if (World.Guilds.PlayersGuild is { } guild)
            (profile.guild_id, profile.guild_name, profile.guild_tag) = (guild.Id, guild.Name, guild.Tag);
        return profile;
    }
}
