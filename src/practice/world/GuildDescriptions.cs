/*
 * Holds fixed texts for guilds that no player founded, as one list without any logic. Each entry
 * supplies the three texts that GuildDescription also has; the rules for joining, such as flags
 * and minimum infamy, aren't part of it, even where a description hints at them.
 */
namespace Zorth.Practice;

/// <summary>Lists the names, tags and descriptions of the simulated guilds.</summary>
internal static class GuildDescriptions
{
    /// <summary>
    /// Built once, when the class is first used; later reads return the same list. The three parts
    /// of an entry are all strings, so the compiler doesn't notice when two of them are swapped.
    /// The tags differ from each other and have two to four characters, in capitals and digits; a
    /// new entry should keep to that. The first texts address newcomers and the later ones speak of
    /// the silver, gold and top leagues. Inserting an entry moves those after it, which matters to
    /// code that goes by position.
    /// </summary>
    public static IReadOnlyList<(string Name, string Tag, string Description)> All { get; } =
    [
        ("The Bilge Rats", "RATS", "New to the sea? So were we last week. Everybody welcome."),
        ("Tea at Four", "TEA", "We sail slowly and talk a lot. There is cake."),
        ("Paper Boats", "FOLD", "Small ships, big plans."),
        ("Harbour Lights", "LAMP", "Home by ten. Helping newcomers since the first tide."),
        ("Wet Socks", "SOCK", "It is always raining where we fight."),
        ("Seventh Wave", "7W", "Six come and go. We are the other one."),
        ("The Slow Knots", "KNOT", "Family crew. Sail when you can, no questions asked."),
        ("Herring Club", "HERR", "Fish, guns, and more fish."),
        ("Lost Anchors", "LOST", "Has anybody seen ours?"),
        ("Midnight Oars", "OARS", "Late shift. Most of us come on after nine."),
        ("Copper Kettle", "COPR", "We do our quests every week and share the boosts."),
        ("Nordic Fog", "FOG", "Finns, Swedes, Danes and one lost Spaniard."),
        ("The Long Splice", "LONG", "Old friends. Ask first, then join."),
        ("Salt and Sugar", "SASU", "Sugar for the officers, salt for the others."),
        ("Starboard Side", "STAR", "Keep right."),
        ("Gulls of War", "GULL", "Loud, hungry, everywhere."),
        ("Les Bonnets Rouges", "BROU", "On parle aussi anglais. Quelquefois."),
        ("Kielwasser", "KIEL", "Deutschsprachig und gemütlich, aber wir gewinnen gern."),
        ("Mar Abierto", "MAR", "Hablamos español. Tres batallas al día y a cenar."),
        ("The Loose Cannons", "BANG", "Aiming is for other people."),
        ("Windward Nine", "W9", "There were nine of us once."),
        ("Rope and Rum", "ROPE", "Please bring your own rope."),
        ("Deep Blue Post", "POST", "Somebody must bring the letters."),
        ("Iron Petrels", "IRON", "Daily players. Board two by Sunday or we sulk."),
        ("Silver Wake", "WAKE", "Ranked battles every evening, mates wanted."),
        ("The Quiet Guns", "HUSH", "We let the shells do the talking."),
        ("Ninth Meridian", "9M", "Silver league and up. Tell us what you sail."),
        ("Breakwater", "BRKW", "Defenders and Guardians first. We hold the ring."),
        ("Stormglass", "GLAS", "The weather is never our excuse."),
        ("Golden Albatross", "ALBA", "Gold league. Calm heads, fast ships."),
        ("Black Pennant", "PENN", "By invitation. You will know when."),
        ("Admiralty of Two", "ADM2", "It was two of us. It got out of hand."),
        ("Last Light", "LAST", "Five nights a week, always in the first three."),
        ("Pearl Divers", "PEAR", "Top league crew. Bring a plan and a patch kit."),
    ];
}
