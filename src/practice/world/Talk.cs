/*
 * Turns words written to a captain into an occasion, and an occasion into one of the fixed lines
 * for the captain's temper. Understand sorts a text into five occasions, namely Welcome, Yes, No,
 * Greeting and Aye; the others have to be chosen by the caller. Line takes the array for an
 * occasion and a temper and lets the skipper's own number pick an entry. The two methods don't
 * call each other, but the result of the first fits the second. The tables aren't written to after
 * they are set up, so the class itself needs no order of calls.
 */
namespace Zorth.Practice;

/// <summary>What a captain may have to say.</summary>
public enum Occasion
{
    /// <summary>Somebody wrote to them or came into the room.</summary>
    Greeting,

    /// <summary>To a mate after a victory in which the mate stood out.</summary>
    WellDone,

    /// <summary>To an opponent who sank them or nearly won alone.</summary>
    WorthyRival,

    /// <summary>To a mate who fought well in a lost battle.</summary>
    BadLuck,

    /// <summary>
    /// Understand returns this for a question without thanks if luck is below 0.6.
    /// </summary>
    Yes,
    /// <summary>
    /// Understand returns this for such a question if luck is 0.6 or more.
    /// </summary>
    No,

    /// <summary>After a thank-you.</summary>
    Welcome,

    /// <summary>To what they can't make head or tail of.</summary>
    Aye,

    /// <summary>Just so, among mates.</summary>
    SmallTalk,

    /// <summary>About a battle that they show to their guild.</summary>
    LookAtThis,
}

/// <summary>The captains' own words, which follow their temper.</summary>
public static class Talk
{
    /// <summary>
    /// Line reads this without a fallback, so each pair of occasion and temper that it may be asked
    /// for needs an entry with at least one line; a missing pair throws KeyNotFoundException. A new
    /// occasion therefore needs one array per temper. A pair that is written twice doesn't fail:
    /// the later array silently replaces the earlier one. Arrays may differ in length, but adding
    /// or removing a line can change what is picked for the same number: 0.4 picks index 0 of two
    /// lines, but index 1 of three.
    /// </summary>
    private static readonly Dictionary<(Occasion, Temper), string[]> s_lines = new()
    {
        [(Occasion.Greeting, Temper.Calm)] = ["Hello.", "Evening, captain."],
        [(Occasion.Greeting, Temper.Bold)] = ["AHOY!", "There you are! Battle?"],
        [(Occasion.Greeting, Temper.Wary)] = ["Oh, hello. Do we know each other?", "Hi. Quiet sea today."],
        [(Occasion.Greeting, Temper.Kind)] = ["Hi! How are you today?", "Good to see you :)"],
        [(Occasion.Greeting, Temper.Sly)] = ["Well, well. Look who floats.", "Hey. Need some target practice?"],
        [(Occasion.WellDone, Temper.Calm)] = ["Good battle. You held the line.", "Clean work back there."],
        [(Occasion.WellDone, Temper.Bold)] = ["WHAT a fight!! You were on fire!", "Ha! Did you see them run? Again!"],
        [(Occasion.WellDone, Temper.Wary)] = ["I stayed behind you the whole time. Best place on the map.", "I had given that one up. Then you turned it."],
        [(Occasion.WellDone, Temper.Kind)] = ["Thank you for staying with us! That was lovely teamwork.", "You saved my ship twice. I owe you a cake."],
        [(Occasion.WellDone, Temper.Sly)] = ["You took all my kills. Fine. Well shot.", "Sail with me again and I might even share the last one."],
        [(Occasion.WorthyRival, Temper.Calm)] = ["Well fought. I learned something.", "That last broadside was good."],
        [(Occasion.WorthyRival, Temper.Bold)] = ["You sank me! ME! I want a rematch!", "Next time I come straight for you!"],
        [(Occasion.WorthyRival, Temper.Wary)] = ["I knew I should have kept my distance. Well played.", "What do you have aboard? Asking for a friend."],
        [(Occasion.WorthyRival, Temper.Kind)] = ["Congratulations! You were everywhere.", "You beat us fair and square. See you out there!"],
        [(Occasion.WorthyRival, Temper.Sly)] = ["I let you win, obviously.", "Enjoy it. I know where you moor."],
        [(Occasion.BadLuck, Temper.Calm)] = ["We lost that one together. You did your part.", "Not your fault."],
        [(Occasion.BadLuck, Temper.Bold)] = ["So close! One more minute and we had them!", "They got lucky. Again?"],
        [(Occasion.BadLuck, Temper.Wary)] = ["We should have stayed together. You were right to hold back.", "You lasted longer than any of us."],
        [(Occasion.BadLuck, Temper.Kind)] = ["Don't mind the result, you fought so well!", "Sorry I couldn't reach you in time."],
        [(Occasion.BadLuck, Temper.Sly)] = ["At least one of us can aim. It wasn't me.", "Let's tell everybody we won."],
        [(Occasion.Yes, Temper.Calm)] = ["Fine by me.", "Yes."],
        [(Occasion.Yes, Temper.Bold)] = ["YES! Let's go!", "Always!"],
        [(Occasion.Yes, Temper.Wary)] = ["All right, but carefully.", "If you go first."],
        [(Occasion.Yes, Temper.Kind)] = ["With pleasure!", "Of course :)"],
        [(Occasion.Yes, Temper.Sly)] = ["What's in it for me? Just kidding, yes.", "Why not."],
        [(Occasion.No, Temper.Calm)] = ["Not now.", "Another time."],
        [(Occasion.No, Temper.Bold)] = ["Can't, I'm busy sinking somebody!", "Later!"],
        [(Occasion.No, Temper.Wary)] = ["I'd rather not, sorry.", "My hull isn't up to it."],
        [(Occasion.No, Temper.Kind)] = ["Oh, I'd love to, but I have to go soon.", "Next time, promise!"],
        [(Occasion.No, Temper.Sly)] = ["Ask me when you have a bigger ship.", "Nah."],
        [(Occasion.Welcome, Temper.Calm)] = ["Any time.", "Sure."],
        [(Occasion.Welcome, Temper.Bold)] = ["No problem!!", "Ha, easy!"],
        [(Occasion.Welcome, Temper.Wary)] = ["Oh, it was nothing.", "You'd do the same. I hope."],
        [(Occasion.Welcome, Temper.Kind)] = ["You're very welcome!", "My pleasure :)"],
        [(Occasion.Welcome, Temper.Sly)] = ["That makes two favours you owe me.", "I know, I know."],
        [(Occasion.Aye, Temper.Calm)] = ["Aye.", "I see.", "Right."],
        [(Occasion.Aye, Temper.Bold)] = ["HA! Good one!", "Enough talk, let's sail!"],
        [(Occasion.Aye, Temper.Wary)] = ["Hm. If you say so.", "I'd have to think about that."],
        [(Occasion.Aye, Temper.Kind)] = ["That's nice to hear!", "Tell me more :)"],
        [(Occasion.Aye, Temper.Sly)] = ["Sure, captain. Sure.", "I'll remember that."],
        [(Occasion.SmallTalk, Temper.Calm)] =
        [
            "Anyone up for ranked later?", "Two more battles and my quest is done.", "Good wind today.", "Patched the hull, made tea, ready again.",
            "The boiler finally stopped rattling.", "Slow ships win too.", "Long Strait at dawn is something else.", "I'm off after this one.",
        ],
        [(Occasion.SmallTalk, Temper.Bold)] =
        [
            "Three wins in a row!!", "Who's coming? I have ten minutes and a full magazine!", "The ring is MINE.", "Sank two with one mine!!",
            "Never reverse. NEVER.", "New gun, new rules!", "Copper League by Sunday, you'll see!", "Full steam through the middle. Every time.",
        ],
        [(Occasion.SmallTalk, Temper.Wary)] =
        [
            "Those torpedoes are everywhere lately.", "Does anybody else hear them behind the rocks?", "Saving up. You never know.",
            "I keep one patch kit for the way home.", "Three of them at the lighthouse. I left.", "Is it me or do the waves get higher?",
            "Never dive below level ten. Trust me.", "I'd take more plates if I were you. I did.",
        ],
        [(Occasion.SmallTalk, Temper.Kind)] =
        [
            "If anybody needs help with the board, tell me.", "My daughter named my ship. It's called Bathtub.", "Have a good evening, everyone!",
            "Thanks to whoever drew fire for me in Twin Bays!", "First time I mended more than I broke :)",
            "Somebody waved at me in the harbour. Made my day.", "Our guild bakes on Fridays. In spirit.", "Welcome to all the new flags today!",
        ],
        [(Occasion.SmallTalk, Temper.Sly)] =
        [
            "I found a spot behind the island where nobody looks. Not telling.", "Somebody left a free chest in the harbour. Mine now.",
            "Who painted their ship like that? On purpose?", "I don't lose. I collect repair stories.", "The smoke was on purpose.",
            "Selling advice. First one free: duck.", "I only sank him because he asked how my day was.", "If you see my decoy, say hello.",
        ],
        [(Occasion.LookAtThis, Temper.Calm)] = ["Worth a look.", "That one stayed open until the end."],
        [(Occasion.LookAtThis, Temper.Bold)] = ["You HAVE to see this!", "Watch me! WATCH ME!"],
        [(Occasion.LookAtThis, Temper.Wary)] = ["Does anybody see where that torpedo came from?", "What would you have done?"],
        [(Occasion.LookAtThis, Temper.Kind)] = ["Such a lovely battle, I had to share it.", "Look how well they all held together!"],
        [(Occasion.LookAtThis, Temper.Sly)] = ["Mind the last minute. And my timing.", "For teaching purposes only."],
    };

    /// <summary>
    /// Entries are compared with whole words that are already in lower case, so an entry with a
    /// capital letter, a space or one of the separators in Understand would never match.
    /// </summary>
    private static readonly string[] s_greetings = ["hi", "hey", "hello", "ahoy", "hallo", "moin", "salut", "bonjour", "hola", "moi", "hei", "terve", "servus", "yo"];
    /// <summary>
    /// The same rules hold here. "thank" is listed besides "thanks" so that "thank you" is
    /// recognised, since it is split into two words.
    /// </summary>
    private static readonly string[] s_thanks = ["thanks", "thank", "thx", "ty", "danke", "merci", "gracias", "kiitos"];

    /// <summary>What a captain makes of somebody's words.</summary>
    public static Occasion Understand(string text, float luck)
    {
        // Splitting into words keeps short entries from matching inside longer words: "this"
        // doesn't count as "hi". Only the listed characters separate words, so "hi-there" stays
        // one word and isn't a greeting. Empty entries are dropped, and an empty text gives no
        // words and ends up as Aye.
        var words = text.ToLowerInvariant().Split([' ', ',', '.', '!', '?', ':', ';'], StringSplitOptions.RemoveEmptyEntries);
        // The order of the checks decides texts that fit several of them. Thanks come first, so
        // "Thanks, are you coming?" gives Welcome, not an answer to the question.
        if (words.Any(s_thanks.Contains))
            return Occasion.Welcome;
        // This looks at the text and not at the words, because the split has removed the question
        // marks. It comes before the greetings, so "Hi, ready?" gets a yes or no: luck 0.3 gives
        // Yes, 0.6 gives No. The caller supplies luck, so the same text and luck give the same
        // result.
        if (text.Contains('?'))
            return luck < 0.6f ? Occasion.Yes : Occasion.No;
        // Only texts without thanks or a question mark get here. One greeting anywhere is enough:
        // "Well, hello there" gives Greeting, while "Nice ship" gives Aye.
        return words.Any(s_greetings.Contains) ? Occasion.Greeting : Occasion.Aye;
    }

    /// <summary>The same captain says the same on the same occasion if the number is the same.</summary>
    public static string Line(Skipper skipper, Occasion occasion, long number)
    {
        // The temper comes from the skipper, so the caller can't choose a line that belongs to
        // another temper.
        var lines = s_lines[(occasion, skipper.Temper)];
        // The product is cut down to an index, so Own has to return at least 0 and less than 1:
        // with eight lines, 0.99 gives 7.92 and so index 7, but 1 would give 8, which is past the
        // end. The occasion's name is passed on as text, so renaming a member of the enum changes
        // what Own is given and may change the lines picked.
        return lines[(int)(skipper.Own(occasion.ToString(), number) * lines.Length)];
    }
}
