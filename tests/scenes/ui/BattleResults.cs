/*
 * Builds a finished battle out of fixed numbers, opens the results page on it and walks a captain
 * through both pages, checking what they show. Subclasses turn the battle by overriding Outcome,
 * Kind and the flags. Prepare reads these, fills the static PlayedMap, Captain, PlayerName and
 * ZorthResources, and only then adds the page; the Then steps compare that page with values that
 * follow from the same overrides. Prepare must come first, since the steps need its map and
 * result, and Forget last, since the static state outlives the scene.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Meta.Results;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Scenes;

/// <summary>The page that ends a battle, for a captain who wins and rises a level.</summary>
public class BattleResults : GameScene
{
    /// <summary>
    /// The first five are the captain's side and the last five the other, since Prepare reads entry
    /// (team - 1) * 5 + i. Marlow must stay first: he gets user id 1, the id the map gives to a
    /// captain who plays.
    /// </summary>
    private static readonly (string Name, string Guild, string Ship)[] s_players =
    [
        ("Marlow", "TIDE", "SHIP_SHOOTER"), ("Brisk", "TIDE", "SHIP_SPEEDER"), ("Old Tally", "GULL", "SHIP_STRIKER"), ("Nook", "", "SHIP_DEFENDER"), ("Fenwick", "REEF", "SHIP_FIXER"),
        ("Captain Brine", "SALT", "SHIP_GUARDIAN"), ("Vexa", "SALT", "SHIP_REAPER"), ("Hollis", "", "SHIP_TRICKSTER"), ("Dunlin", "BUOY", "SHIP_ENFORCER"), ("Moss", "", "SHIP_INTERCEPTOR"),
    ];

    /// <summary>
    /// Each type here must have a cap and be among the rewards in Prepare, which takes both for
    /// granted when the stores are full. HC is left out, so its reward stays 6 even then.
    /// </summary>
    private static readonly ResourceType.Type[] s_stored = [ResourceType.Type.SC_ITEM, ResourceType.Type.SC_CREW, ResourceType.Type.VICTORY_TOKEN];

    /// <summary>
    /// Prepare reckons with the number behind this value: the own side scores 2 + Outcome, which
    /// has to give 4, 3 and 2 for victory, tie and loss to match the texts in
    /// ThenItTellsTheOutcome.
    /// </summary>
    protected virtual ArenaResult.Result Outcome => ArenaResult.Result.VICTORY;

    /// <summary>Both sides sank as many, all alike.</summary>
    protected virtual bool IsEven => false;

    /// <summary>The captain only looked on, from the first side.</summary>
    protected virtual bool IsWatched => false;

    /// <summary>
    /// FFA changes what is expected as well as what is built: a place stands where the score would.
    /// RANKED picks other medals.
    /// </summary>
    protected virtual Data.MatchType.Type Kind => Data.MatchType.Type.CASUAL;

    /// <summary>The captain's stores take nothing more.</summary>
    protected virtual bool IsStoreFull => false;

    protected override void Play()
    {
        Prepare();
        Then("count up", () => { }, 3);
        Then("all is counted", () => { }, 12);
        ThenItTellsTheOutcome();
        Then("gold", () => Assert.Contains("1840", Find<Label>("ArenaResults/Summary/Group/R0/Amount").Text), 0);
        Then("go on", () => Tap(Find("ArenaResults/Go")), 1);
        ThenSee("both sides", () => Engine.Scenes.FindAll<ResultPlayerStats>().Count == 10);
        // The part after the last underscore in a sprite's name tells a row's spot in its table.
        // Two tables of five must give first, three times middle, and last, twice over.
        Then("each table is held at its corners", () => Assert.Equal(["first", "middle", "middle", "middle", "last", "first", "middle", "middle", "middle", "last"],
            Engine.Scenes.FindAll<ResultPlayerStats>().Select(row => row.Object.Find("Corners")!.Require<Image>().Sprite!.Name.Split('_')[^1])), 0);
        ThenItTellsTheOutcome();
        Then("look at a ship's fitting", () =>
        {
            var items = new[] { "DECK_GUN_R1_E1", "SWIVEL_GUN_R1_E1", "PATCH_KIT_R1_E1", "HULL_SCREEN_R1_E1", "RUDDER_R1_E1" }.Select(id =>
                new Item { type = BaseItemRow.GetRow<ItemRow>(id)!.ID }).ToList();
            // m_result still holds the battle that Prepare made, so this row can be filled again
            // from the first player of side 1, now with five items to show.
            Engine.Scenes.FindAll<ResultPlayerStats>()[0].Init(m_result.teams[1].players[0], true, 0, 5, items, null, PlayedMap.ArenaRules);
        }, 1);
        ThenHearOfAnotherBattle(640);
        Then("back to nobody", Forget);
    }

    protected void ThenHearOfAnotherBattle(uint gold)
    {
        // The message is put together as soon as this method is called, not inside the step, so
        // Prepare must have set PlayedMap.MapData by then.
        var news = new BattleFinished { battle_id = 1, map_id = PlayedMap.MapData!.ID, xp = 180, infamy_delta = 12 };
        // The own score comes first. Of 2, 0, 1, 3 just one beats the 2, hence place #2 below; 5
        // and 3 read as 5-3.
        news.team_scores.AddRange(Kind == Data.MatchType.Type.FFA ? [2, 0, 1, 3] : [5, 3]);
        news.resources.Add(new Proto.Resource { type = ResourceType.Type.SC_ITEM, amount = gold });
        Then("hear of another battle", () => BattleOverPopup.Show(news), 0.8f);
        ThenSee("how it ended", () => Engine.Scenes.FindOne<BattleOverPopup>()!.Object.Find("Panel/Result")!.Require<Label>().Text == (Kind == Data.MatchType.Type.FFA ? "#2" : "5-3"));
    }

    /// <summary>Through the page as fast as a captain can who only wants to go on.</summary>
    protected void Hurry()
    {
        Prepare();
        Then("be in a hurry", () => Tap(Find("ArenaResults/Summary")), 1.5f);
        ThenItTellsTheOutcome();
        Then("go on", () => Tap(Find("ArenaResults/Go")), 1);
        ThenSee("the tables", () => Engine.Scenes.FindAll<ResultPlayerStats>().Count == 10);
        ThenItTellsTheOutcome();
        // The 0 still goes into the message as a resource, so the popup meets an empty reward
        // here, where the full walk gives it 640.
        if (IsStoreFull || Kind == Data.MatchType.Type.FFA)
            ThenHearOfAnotherBattle(0);
        Then("back to nobody", Forget);
    }

    /// <summary>The same on both pages: the word, its light, and the own side's score first.</summary>
    protected void ThenItTellsTheOutcome() => Then("it tells the outcome", () =>
    {
        // Whatever is neither victory nor tie counts as defeat. An even victory keeps 3 on both
        // sides, so there the word and the light tell who won, not the score.
        var (word, rays, gloom, score) = Outcome switch
        {
            ArenaResult.Result.VICTORY => ("Victory", true, false, IsEven ? "3 - 3" : "4 - 3"),
            ArenaResult.Result.TIE => ("Draw", false, false, "3 - 3"),
            _ => ("Defeat", false, true, "2 - 3"),
        };
        Assert.Equal((word, rays, gloom), (Find<Label>("ArenaResults/Head/Title").Text, Find("ArenaResults/Rays").Active, Find("ArenaResults/Gloom").Active));
        // Alone one has a place: the seven who are still afloat stand above.
        Assert.Equal(Kind == Data.MatchType.Type.FFA ? "#8" : score, Markup.Strip(Find<Label>("ArenaResults/Head/Score/Value").Text));
        // This holds both ways: the first reward must read "Full" when the stores are full, and
        // must not when there is room.
        Assert.Equal(IsStoreFull, Find<Label>("ArenaResults/Summary/Group/R0/Amount").Text == "Full");
    }, 0);

    /// <summary>
    /// Has to be the last step, as the steps before it read this state. The stores go to 0, not
    /// back to what they held before Prepare.
    /// </summary>
    protected static void Forget()
    {
        (PlayedMap.CurrentMap, PlayedMap.MapData, PlayedMap.PlayerTeam, PlayedMap.PreferredPlayerToObserve) = (null, null, 0, 0);
        PlayedMap.PlayerIsObserver = false;
        (Captain.Level, Captain.XP, PlayerName.Name) = (1, 0, "");
        foreach (var type in s_stored)
            ZorthResources.Set(type, 0);
    }

    /// <summary>
    /// Replaced by each Prepare and the same object the page is given; null before the first.
    /// </summary>
    private ArenaResult m_result = null!;

    /// <summary>Opens the page for a battle that went so.</summary>
    protected void Prepare()
    {
        // The players get the ids 1 to 10, so 99 is nobody among them and 1 is Marlow.
        var (map, row) = (new LoadMap { self_client_id = IsWatched ? 99u : 1, arena_info = new ArenaInfo() }, StaticData.Maps.Data.First(m => m.Type == MapType.Type.ARENA));
        map.arena_info.arena_rules = new ArenaRules { match_type = Kind, respawns = false, capture = true };
        map.arena_info.arena_rules.tiebreakers.AddRange([ArenaRules.Tiebreaker.KILLS, ArenaRules.Tiebreaker.CAPTURE, ArenaRules.Tiebreaker.SCORE]);
        if (Kind == Data.MatchType.Type.CASUAL)
            map.arena_info.event_id = 1;
        var result = m_result = new ArenaResult { result = Outcome, xp = 260, stars = Outcome == ArenaResult.Result.VICTORY ? 2u : 1 };
        // SC_ITEM has to stay first: the checks read its amount in row R0.
        result.rewards.AddRange([Won(ResourceType.Type.SC_ITEM, 1840), Won(ResourceType.Type.SC_CREW, 320), Won(ResourceType.Type.HC, 6), Won(ResourceType.Type.VICTORY_TOKEN, 2)]);
        // Side 0 only keeps the numbering: it has a score but no players. Those who fought are
        // sides 1 and 2, in line with the PlayerTeam of 1 set below.
        for (var team = 0; team < 3; team++)
        {
            map.arena_info.teams.Add(new ArenaInfo.Team());
            result.teams.Add(new ArenaResult.Team { score = (uint)(team == 1 && !IsEven ? 2 + (int)Outcome : 3) });
            if (team == 0)
                continue;
            for (var i = 0; i < 5; i++)
            {
                // Counts on through both sides: side 2 with i = 3 gives n = 8, which is Dunlin
                // with user id 9. Map and result must use the same id for the same player.
                var n = (uint)((team - 1) * 5 + i);
                var (name, guild, ship) = s_players[n];
                map.arena_info.teams[team].players.Add(new ArenaInfo.Player
                {
                    user_id = n + 1,
                    name = name,
                    guild_tag = guild,
                    ship = BaseItemRow.GetRow<ShipRow>(ship)!.ID,
                    ship_level = 3 + n,
                    captain_level = 4 + n,
                    infamy = 900 + n * 31,
                    border = 10 - n,
                    country = 0,
                });
                // Health is 0 for n = 0, 4 and 8, which leaves seven afloat and puts Marlow at #8
                // in FFA. Damage is unsigned and stays above zero: the last player has 19420 - 9 *
                // 1310 = 7630. Side 1 gains 24 down to 8 infamy, side 2 loses 6 up to 10.
                result.teams[team].players.Add(new ArenaResult.Player
                {
                    user_id = n + 1,
                    health = (int)(n % 4),
                    kills = 4 - (uint)i,
                    damage_done = 19420 - n * 1310,
                    old_infamy = 900 + n * 31,
                    new_infamy = (uint)(900 + n * 31 + (team == 1 ? 24 - i * 4 : -6 - i)),
                    tokens = 3 - (uint)i / 2,
                    healing_done = i == 4 ? 2400u : 0,
                });
            }
        }
        // Up to three are named, and some names are long.
        string[] named = ["LONG_SHOT", "FLAG_RUNNER", "QUADRUPLE"];
        // DistinctBy keeps the first medal of each family and Take stops at four. The remainder
        // plus 1 keeps each count between 1 and 3, whatever the id.
        foreach (var medal in StaticData.Achievements.Where(a => Kind == Data.MatchType.Type.RANKED ? named.Contains(a.IDText) : a.Priority > 0).DistinctBy(a => a.Family).Take(4))
            result.teams[1].players[0].highlights.Add(new ArenaResult.Highlight { id = medal.ID, count = medal.ID % 3 + 1 });

        (PlayedMap.CurrentMap, PlayedMap.MapData, PlayedMap.PlayerTeam, PlayedMap.PreferredPlayerToObserve) = (map, row, 1, 1);
        // This flag has to agree with the id 99 above. The XP set next is all that the levels up
        // to 2 ask for, and 40 more.
        PlayedMap.PlayerIsObserver = IsWatched;
        (PlayerName.Name, Captain.Level, Captain.XP) = ("Marlow", 2, StaticData.Captain.Data.Where(l => l.LevelID <= 2).Aggregate(0u, (sum, l) => sum + l.XPReq) + 40);
        // Full stores take two changes: the store stands at its cap, and the reward itself becomes
        // 0, as if nothing could be added.
        foreach (var type in IsStoreFull ? s_stored : [])
        {
            ZorthResources.Set(type, ZorthResources.Cap(type)!.Value);
            result.rewards.Find(reward => reward.resource_id == type)!.amount = 0;
        }
        // The page comes last, so that map, captain and stores are in place when it is made.
        var page = Add("ArenaResultsUI").Require<ArenaResultsUI>();
        page.Result = result;
    }

    private static ArenaResult.Reward Won(ResourceType.Type resource, uint amount) => new() { resource_id = resource, amount = amount };
}
