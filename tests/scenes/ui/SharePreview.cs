/*
 * Makes shareable pictures of battle results, first with no battle given and then with ten
 * captains in a ranked and a free-for-all battle. ShareResults builds its tables for a moment and
 * clears them away once the picture is in ShareDialog, so the tables are examined in the same step
 * that makes them. MakeBattle supplies the data and HeightOf measures where rows end up in the
 * picture.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Results;
using Zorth.Client.Social.Friendships;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Match = Zorth.Data.MatchType.Type;

namespace Zorth.Scenes;

/// <summary>The pictures of results that players share. Before there was a battle it is a made-up one, and the map stays what it was.</summary>
public sealed class SharePreview : GameScene
{
    /// <summary>
    /// One participant is made for each name, and the check for 10 rows counts on that. The first
    /// is also the player's own name.
    /// </summary>
    private static readonly string[] s_names =
        ["Marlow", "Saltwater Samuel", "Thunderstormers", "Nook", "Captain Barnacle", "Brine", "Wintermorgenrot", "Hollis", "Dunlin", "Moss"];

    protected override void Play()
    {
        // Keeps the very object, so that the later check can tell whether the made-up battle left
        // its own map behind.
        var harbour = PlayedMap.CurrentMap = new LoadMap { self_client_id = 7 };
        PlayedMap.PlayerTeam = 1;
        PlayerName.Name = "Marlow";
        Listen<SocialController>();
        Then("a made-up result", () =>
        {
            ShareResults.Share(null);
            // Looked at right after sharing, as the tables are gone by the next step.
            Assert.Single(Engine.Scenes.FindAll<ResultPlayerStats>());
        }, 0.6f);
        ThenSee("its picture is offered, and nothing stays of the tables", () => Dialogs.Find("ShareDialog") is { Active: true } && Engine.Scenes.FindAll<ShareResults>().Count == 0);
        Then("and the harbour is still there", () => Assert.Same(harbour, PlayedMap.CurrentMap), 0);
        foreach (var (kind, name) in new[] { (Match.RANKED, "two sides"), (Match.FFA, "everybody for themselves") })
        {
            Then(name + " fill the picture", () =>
            {
                // Closes the ShareDialog of the picture before.
                Manager.PopAllDialogs();
                ShareResults.Share(MakeBattle(kind));
                var made = Engine.Scenes.FindOne<ShareResults>()!;
                // Positions are read in this same step, so the layout can't wait for its usual
                // turn.
                Layout.RebuildNow(made.GetInChildren<Canvas>()!.Object);
                var rows = made.GetAllInChildren<ResultPlayerStats>().Select(row => HeightOf(row.Object.Rect, made.GetInChildren<Camera>()!)).ToList();
                Assert.Equal(10, rows.Count);
                // The lowest row must end between 2 and 10 percent above the lower edge: nothing
                // is cut off, and little room is wasted.
                Assert.InRange(rows.Min(), 0.02f, 0.1f);
            }, 0.6f);
        }
    }

    /// <summary>Where its lower edge lies in the camera's picture: 0 is the lower edge of that, 1 the upper one.</summary>
    private static float HeightOf(RectTransform shown, Camera eye) => eye.WorldToViewport(shown.ToWorld(new(shown.Rect.Min, 0))).Y;

    /// <summary>
    /// Ids start at 7, so the first captain matches self_client_id. The numbers depend on the index
    /// alone, which gives the same picture at each run.
    /// </summary>
    private static BattleInfo MakeBattle(Match type)
    {
        var map = StaticData.Maps.First(map => map.Type == Data.MapType.Type.ARENA).ID;
        var info = new BattleInfo { battle_id = 1, tag = "KLMNPQRS", timestamp = DateTime.UnixEpoch.ToFileTimeUtc(), map_id = map, type = type };
        for (var i = 0u; i < s_names.Length; i++)
        {
            // In a free-for-all the teams are 1 to 10. Otherwise whole division puts indexes 0 to
            // 4 in team 1 and 5 to 9 in team 2. The country's first letter is in the low byte and
            // the second above it. Damage falls from 24200 to 21500, so the unsigned number
            // doesn't wrap.
            var captain = new BattleInfo.Participant
            {
                user_id = i + 7,
                team = type == Match.FFA ? i + 1 : i / 5 + 1,
                user_name = s_names[i],
                guild_tag = i % 2 == 1 ? "WAVES" : "",
                geo = 'F' + ('I' << 8),
                ship_id = StaticData.Ships.Data[(int)i % 6].ID,
                ship_level = 12,
                kills = i % 3,
                damage = 24200 - 300 * i,
                healing = i % 4 * 1100,
                tokens = 3,
                died = i % 2 == 1,
            };
            // Rating belongs to ranked battles: the first team gains 15, the second loses 13.
            if (type == Match.RANKED)
                (captain.infamy, captain.infamy_change) = (1149, i < 5 ? 15 : -13);
            // Items without an icon are passed over, as they would have nothing to show in the
            // picture.
            captain.items.AddRange(StaticData.Items.Data.Where(item => item.Icon != null).Take(5).Select(item => item.ID));
            info.participants.Add(captain);
        }
        return info;
    }
}
