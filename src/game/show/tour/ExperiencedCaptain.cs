using Zorth.Data;
using Zorth.Practice;
using Zorth.Rules.Tables;

namespace Zorth.Game;

/// <summary>Changes the captain of a practice server into one who has played for long, so that every screen is unlocked and has something to show.</summary>
public static class ExperiencedCaptain
{
    private const uint Xp = 400_000, Infamy = 900, Battles = 60;
    private const int SpareItems = 12;

    private static readonly Price[] s_money =
        [new(ResourceType.Type.HC, 1250), new(ResourceType.Type.SC_ITEM, 12_400), new(ResourceType.Type.SC_CREW, 6300), new(ResourceType.Type.SC_GUILD, 85)];
    private static readonly string[] s_ships = ["SHIP_SPEEDER", "SHIP_DEFENDER", "SHIP_FIXER", "SHIP_ENFORCER"];

    /// <summary>Sets level, battles, money and guild; call it before the captain comes to the harbour.</summary>
    public static void PrepareAccount(PracticeServer server) => server.RunLocked(() =>
    {
        var profile = server.Account.Get<ProfileState>();
        (profile.IsNamed, profile.Xp, profile.Infamy) = (true, Math.Max(profile.Xp, Xp), profile.Infamy ?? Infamy);
        (profile.CasualMatches, profile.RankedMatches) = (Math.Max(profile.CasualMatches, Battles), Math.Max(profile.RankedMatches, Battles));
        // Neither is there a level to celebrate nor a tutorial to go on with.
        server.Account.Get<CaptainLevelState>().PaidLevel = CaptainCurve.CaptainLevel(profile.Xp);
        server.Account.Get<TutorialState>().Current = 0;
        foreach (var money in s_money)
            server.Account.Get<WalletState>().Amounts[money.Type] = money.Value;
        if (server.World.Guilds.All.FirstOrDefault(guild => guild.Properties is { flags: 0, minimum_infamy: 0 } && guild.MemberCount < guild.Capacity) is { } guild)
            server.World.Guilds.Join(profile.UserId, guild);
    });

    /// <summary>Adds ships and spare items; call it when the captain is in the harbour.</summary>
    public static void GiveItems(PracticeServer server) => server.RunLocked(() =>
    {
        var inventory = server.Realtime.Sessions.First().Get<PlayerInventory>();
        inventory.Give([
            .. s_ships.Select(name => BaseItemRow.GetRow<BaseItemRow>(name)!.ID).Where(ship => !inventory.State.Items.Exists(thing => thing.Type == ship)),
            .. StaticData.Items.Where(row => row.Evolution == 1).Take(SpareItems).Select(row => row.ID),
        ]);
    });
}
