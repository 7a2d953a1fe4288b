/*
 * Turns a situation in the chat into a line that suits the captain's personality. ChooseReply
 * reads a text and names the occasion of the answer; GetLine then picks one of the lines stored
 * for that occasion and the captain's personality. The two don't call each other, so a caller that
 * answers a text passes the result of the first to the second. ChooseReply yields only Welcome,
 * Yes, No, Greeting or Aye; for the other occasions, such as Sunk or SmallTalk, the caller names
 * the occasion itself.
 */
namespace Zorth.Practice;

/// <summary>Gives the chat lines of simulated captains, by occasion and personality.</summary>
public static class CaptainPhrases
{
    /// <summary>
    /// GetLine looks up the pair without a fallback, so a new occasion needs lines for each
    /// personality, and a new personality needs lines for each occasion; a missing pair throws
    /// KeyNotFoundException. No array may be empty, since there would be no line to pick. The
    /// arrays may differ in length: most pairs here have two lines, small talk has eight. A pair
    /// that is entered twice raises no error, because these initializers assign through the indexer
    /// and the later entry replaces the earlier one.
    /// </summary>
    private static readonly Dictionary<(PhraseOccasion, Personality), string[]> s_lines = new()
    {
        [(PhraseOccasion.Greeting, Personality.Calm)] = ["Hello.", "Evening, captain."],
        [(PhraseOccasion.Greeting, Personality.Bold)] = ["AHOY!", "There you are! Battle?"],
        [(PhraseOccasion.Greeting, Personality.Wary)] = ["Oh, hello. Do we know each other?", "Hi. Quiet sea today."],
        [(PhraseOccasion.Greeting, Personality.Kind)] = ["Hi! How are you today?", "Good to see you :)"],
        [(PhraseOccasion.Greeting, Personality.Sly)] = ["Well, well. Look who floats.", "Hey. Need some target practice?"],
        [(PhraseOccasion.WellDone, Personality.Calm)] = ["Good battle. You held the line.", "Clean work back there."],
        [(PhraseOccasion.WellDone, Personality.Bold)] = ["WHAT a fight!! You were on fire!", "Ha! Did you see them run? Again!"],
        [(PhraseOccasion.WellDone, Personality.Wary)] = ["Next time I stay behind you. Best place on the map.", "I was sure that we'd lose. Then I saw you fight."],
        [(PhraseOccasion.WellDone, Personality.Kind)] = ["Thank you for staying with us! That was lovely teamwork.", "I feel safe with you beside me. I owe you a cake."],
        [(PhraseOccasion.WellDone, Personality.Sly)] = ["Leave me some of them next time. Well shot.", "Sail with me again and I might even share the last one."],
        [(PhraseOccasion.WorthyRival, Personality.Calm)] = ["Well fought. I learned something.", "That last broadside was good."],
        [(PhraseOccasion.WorthyRival, Personality.Bold)] = ["WHAT a fight!! Again?", "Next time I come straight for you!"],
        [(PhraseOccasion.WorthyRival, Personality.Wary)] = ["I should have kept my distance. Well played.", "What do you have aboard? Asking for a friend."],
        [(PhraseOccasion.WorthyRival, Personality.Kind)] = ["You were everywhere! Well fought.", "That was a lovely battle. See you out there!"],
        [(PhraseOccasion.WorthyRival, Personality.Sly)] = ["Next time I'd rather be on your side.", "Well shot. I know where you moor."],
        [(PhraseOccasion.Sunk, Personality.Calm)] = ["You sank me. Clean work.", "I didn't see that last shot coming. Well done."],
        [(PhraseOccasion.Sunk, Personality.Bold)] = ["You sank me! ME! I want a rematch!", "You won't sink me TWICE!"],
        [(PhraseOccasion.Sunk, Personality.Wary)] = ["I knew I should have kept my distance. Then you sank me.", "Will you sink me again if I say hello next time?"],
        [(PhraseOccasion.Sunk, Personality.Kind)] = ["You sank me fair and square. See you out there!", "I'm not even cross that you sank me. Well done!"],
        [(PhraseOccasion.Sunk, Personality.Sly)] = ["I let you sink me, obviously.", "You sank my ship. I know where you moor."],
        [(PhraseOccasion.Beaten, Personality.Calm)] = ["Congratulations. You earned that one.", "You won that one well."],
        [(PhraseOccasion.Beaten, Personality.Bold)] = ["You won. THIS TIME!", "Congratulations! Now I want a rematch!"],
        [(PhraseOccasion.Beaten, Personality.Wary)] = ["I had a bad feeling from the start. Congratulations.", "You won. I'd rather have you on my side."],
        [(PhraseOccasion.Beaten, Personality.Kind)] = ["Congratulations! You were everywhere.", "You beat us fair and square. See you out there!"],
        [(PhraseOccasion.Beaten, Personality.Sly)] = ["I let you win, obviously.", "Enjoy your victory. I know where you moor."],
        [(PhraseOccasion.BadLuck, Personality.Calm)] = ["We lost that one together. You did your part.", "Not your fault."],
        [(PhraseOccasion.BadLuck, Personality.Bold)] = ["We'll get them next time!!", "They got lucky. Again?"],
        [(PhraseOccasion.BadLuck, Personality.Wary)] = ["We should have stayed together.", "I fear they were better. You weren't the reason."],
        [(PhraseOccasion.BadLuck, Personality.Kind)] = ["Don't mind the result, you fought so well!", "Sorry that I wasn't more help."],
        [(PhraseOccasion.BadLuck, Personality.Sly)] = ["At least one of us can aim. It wasn't me.", "Let's tell everybody we won."],
        [(PhraseOccasion.Yes, Personality.Calm)] = ["Fine by me.", "Yes."],
        [(PhraseOccasion.Yes, Personality.Bold)] = ["YES! Let's go!", "Always!"],
        [(PhraseOccasion.Yes, Personality.Wary)] = ["All right, but carefully.", "If you go first."],
        [(PhraseOccasion.Yes, Personality.Kind)] = ["With pleasure!", "Of course :)"],
        [(PhraseOccasion.Yes, Personality.Sly)] = ["What's in it for me? Just kidding, yes.", "Why not."],
        [(PhraseOccasion.No, Personality.Calm)] = ["Not now.", "Another time."],
        [(PhraseOccasion.No, Personality.Bold)] = ["Can't, I'm busy sinking somebody!", "Later!"],
        [(PhraseOccasion.No, Personality.Wary)] = ["I'd rather not, sorry.", "My hull isn't up to it."],
        [(PhraseOccasion.No, Personality.Kind)] = ["Oh, I'd love to, but I have to go soon.", "Next time, promise!"],
        [(PhraseOccasion.No, Personality.Sly)] = ["Ask me when you have a bigger ship.", "Nah."],
        [(PhraseOccasion.Welcome, Personality.Calm)] = ["Any time.", "Sure."],
        [(PhraseOccasion.Welcome, Personality.Bold)] = ["No problem!!", "Ha, easy!"],
        [(PhraseOccasion.Welcome, Personality.Wary)] = ["Oh, it was nothing.", "You'd do the same. I hope."],
        [(PhraseOccasion.Welcome, Personality.Kind)] = ["You're very welcome!", "My pleasure :)"],
        [(PhraseOccasion.Welcome, Personality.Sly)] = ["That makes two favours you owe me.", "I know, I know."],
        [(PhraseOccasion.Aye, Personality.Calm)] = ["Aye.", "I see.", "Right."],
        [(PhraseOccasion.Aye, Personality.Bold)] = ["HA! Good one!", "Enough talk, let's sail!"],
        [(PhraseOccasion.Aye, Personality.Wary)] = ["Hm. If you say so.", "I'd have to think about that."],
        [(PhraseOccasion.Aye, Personality.Kind)] = ["That's nice to hear!", "Tell me more :)"],
        [(PhraseOccasion.Aye, Personality.Sly)] = ["Sure, captain. Sure.", "I'll remember that."],
        [(PhraseOccasion.SmallTalk, Personality.Calm)] =
        [
            "Anyone up for ranked later?", "Two more battles and my quest is done.", "Good wind today.", "Patched the hull, made tea, ready again.",
            "The boiler finally stopped rattling.", "Slow ships win too.", "Long Strait at dawn is something else.", "I'm off after this one.",
        ],
        [(PhraseOccasion.SmallTalk, Personality.Bold)] =
        [
            "Three wins in a row!!", "Who's coming? I have ten minutes and a full magazine!", "The ring is MINE.", "Sank two with one mine!!",
            "Never reverse. NEVER.", "New gun, new rules!", "Copper League by Sunday, you'll see!", "Full steam through the middle. Every time.",
        ],
        [(PhraseOccasion.SmallTalk, Personality.Wary)] =
        [
            "Those torpedoes are everywhere lately.", "Does anybody else hear them behind the rocks?", "Saving up. You never know.",
            "I keep one patch kit for the way home.", "Three of them at the lighthouse. I left.", "Is it me or do the waves get higher?",
            "Never dive below level ten. Trust me.", "I'd take more plates if I were you. I did.",
        ],
        [(PhraseOccasion.SmallTalk, Personality.Kind)] =
        [
            "If anybody needs help with the board, tell me.", "My daughter named my ship. It's called Bathtub.", "Have a good evening, everyone!",
            "Thanks to whoever drew fire for me in Twin Bays!", "First time I mended more than I broke :)",
            "Somebody waved at me in the harbour. Made my day.", "Our guild bakes on Fridays. In spirit.", "Welcome to all the new flags today!",
        ],
        [(PhraseOccasion.SmallTalk, Personality.Sly)] =
        [
            "I found a spot behind the island where nobody looks. Not telling.", "Somebody left a free chest in the harbour. Mine now.",
            "Who painted their ship like that? On purpose?", "I don't lose. I collect repair stories.", "The smoke was on purpose.",
            "Selling advice. First one free: duck.", "I only sank him because he asked how my day was.", "If you see my decoy, say hello.",
        ],
        [(PhraseOccasion.LookAtThis, Personality.Calm)] = ["Worth a look.", "That one stayed open until the end."],
        [(PhraseOccasion.LookAtThis, Personality.Bold)] = ["You HAVE to see this!", "Watch me! WATCH ME!"],
        [(PhraseOccasion.LookAtThis, Personality.Wary)] = ["Does anybody see where that torpedo came from?", "What would you have done?"],
        [(PhraseOccasion.LookAtThis, Personality.Kind)] = ["Such a lovely battle, I had to share it.", "Look how well they all held together!"],
        [(PhraseOccasion.LookAtThis, Personality.Sly)] = ["Mind the last minute. And my timing.", "For teaching purposes only."],
    };

    /// <summary>
    /// Compared with single words in lower case, so an entry with a capital letter, a space or one
    /// of the separators in ChooseReply could not match. "good morning" would have no effect here.
    /// </summary>
    private static readonly string[] s_greetings = ["hi", "hey", "hello", "ahoy", "hallo", "moin", "salut", "bonjour", "hola", "moi", "hei", "terve", "servus", "yo"];
    /// <summary>
    /// "thank" is listed besides "thanks" so that "thank you" matches: it is split into "thank" and
    /// "you", and one matching word is enough.
    /// </summary>
    private static readonly string[] s_thanks = ["thanks", "thank", "thx", "ty", "danke", "merci", "gracias", "kiitos"];

    /// <summary>Chooses with which kind of line a captain answers a chat text.</summary>
    /// <param name="luck">A random number from 0 to 1, which decides whether a question is answered with yes or no.</param>
    public static PhraseOccasion ChooseReply(string text, float luck)
    {
        var words = text.ToLowerInvariant().Split([' ', ',', '.', '!', '?', ':', ';'], StringSplitOptions.RemoveEmptyEntries);
        // The order of the checks decides for texts that fit several. Thanks come first, so
        // "Thanks, another battle?" is answered with Welcome and not with yes or no.
        if (words.Any(s_thanks.Contains))
            return PhraseOccasion.Welcome;
        // Looks in the text, since splitting has removed the question marks from the words. This
        // comes before the greetings, so "Hi, ready?" gets yes or no: a luck of 0.59 gives Yes,
        // 0.6 gives No. If luck is spread evenly, six of ten questions get a yes. The other
        // answers don't depend on luck.
        if (text.Contains('?'))
            return luck < 0.6f ? PhraseOccasion.Yes : PhraseOccasion.No;
        // Aye is the answer to whatever is left, so each text gets a reply: "Moin!" gives
        // Greeting, "nice ship" gives Aye, and so does an empty text, which has no words.
        return words.Any(s_greetings.Contains) ? PhraseOccasion.Greeting : PhraseOccasion.Aye;
    }

    /// <summary>Chooses a line for a captain; the same captain, occasion and number always give the same one.</summary>
    public static string GetLine(WorldCaptain captain, PhraseOccasion occasion, long number)
    {
        // The personality comes from the captain and the occasion from the caller, so two captains
        // with different personalities draw from different lines for the same event.
        var lines = s_lines[(occasion, captain.Personality)];
        return lines[(int)(captain.RandomValue(occasion.ToString(), number) * lines.Length)];
    }
}
