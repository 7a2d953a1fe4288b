/*
 * Turns a typed line into a request to the server. Run splits the line at spaces, chooses a case
 * by the first word, whatever its capitals, and looks up the map, item or level in the loaded
 * tables. Set and Send pass the message on to RealtimeConnection. A case whose guard finds nothing
 * falls to the default, so a mistyped map name ends there just like an unknown command.
 */
using System.Globalization;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Proto;
using Zorth.Rules.Tables;

namespace Zorth.Client.DevTools;

/// <summary>Runs the commands that are typed into the developers' console.</summary>
public static class DebugCommands
{
    public const string Help = "map NAME · give ITEM [n] · gold N · sugar N · pearls N · level N";

    /// <summary>Runs a line and returns what was done, or a list of the commands if it isn't one.</summary>
    public static string Run(string line)
    {
        var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        var argument = words.ElementAtOrDefault(1) ?? "";
        // Word 0 is the command, so "give NAME 5" has its count in word 2. A missing, negative or
        // too large number gives the other value.
        uint Number(int word, uint otherwise) => uint.TryParse(words.ElementAtOrDefault(word), CultureInfo.InvariantCulture, out var number) ? number : otherwise;
        switch (words.FirstOrDefault()?.ToLowerInvariant())
        {
            case "map" when StaticData.Maps.FirstOrDefault(row => Fits(row.FileName, argument)) is { } map:
                DebugFeatures.ShowDebugConsole(false);
                return Send(new MapTravel { map_id = map.ID }, map.FileName);
            case "give" when Find(argument) is { } item:
                return Send(new DebugCheatItem { item_id = item.ID, num = Number(2, 1) }, item.IDText);
            case "gold":
                return Set(ResourceType.Type.SC_ITEM, Number(1, 1000));
            case "sugar":
                return Set(ResourceType.Type.SC_CREW, Number(1, 1000));
            case "pearls":
                return Set(ResourceType.Type.HC, Number(1, 1000));
            case "level" when StaticData.Captain.FirstOrDefault(row => row.LevelID == Number(1, 0)) is { } level:
                // The total of all levels up to this one, plus 1. If levels 1 to 3 require 0, 100
                // and 200, "level 3" sends 301.
                return Send(new DebugSetBaseXP { base_xp = (uint)StaticData.Captain.Where(row => row.LevelID <= level.LevelID).Sum(row => row.XPReq) + 1 }, $"level {level.LevelID}");
            default:
                return DebugMenu.PressOnly() ?? Help;
        }
    }

    private static bool Fits(string? name, string typed) => typed.Length > 0 && name?.Contains(typed, StringComparison.OrdinalIgnoreCase) == true;

    /// <summary>
    /// The exact id goes first, so that an id which is also part of longer ones can still be
    /// reached. After that the first partial match counts, in the order of the tables here.
    /// </summary>
    private static BaseItemRow? Find(string typed) =>
        BaseItemRow.GetRow<BaseItemRow>(typed.ToUpperInvariant())
        ?? StaticData.Items.Cast<BaseItemRow>().Concat(StaticData.Ships).Concat(StaticData.ItemBoxes).Concat(StaticData.PerkItems).Concat(StaticData.ShipSkins).FirstOrDefault(row =>
            Fits(row.IDText, typed));

    private static string Set(ResourceType.Type type, uint amount) => Send(new DebugCheatResource { resource = (uint)type, balance = amount }, $"{amount} {type}");

    /// <summary>
    /// Doesn't wait for the server: the answer only says what was requested.
    /// </summary>
    private static string Send<T>(T message, string request) where T : class
    {
        RealtimeConnection.Send(message);
        return $"Asked for {request}";
    }
}
