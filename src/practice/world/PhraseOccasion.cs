namespace Zorth.Practice;

/// <summary>The occasions on which a simulated captain writes something. Their names are part of random seeds, so don't rename them.</summary>
public enum PhraseOccasion
{
    /// <summary>Answers a greeting, or welcomes somebody to a chat.</summary>
    Greeting,

    /// <summary>Praises a teammate who did well in a battle that was won or drawn.</summary>
    WellDone,

    /// <summary>Praises an opponent, whoever won.</summary>
    WorthyRival,

    /// <summary>Praises an opponent who sank the captain.</summary>
    Sunk,

    /// <summary>Congratulates an opponent who won the battle.</summary>
    Beaten,

    /// <summary>Consoles a teammate who fought well in a lost battle.</summary>
    BadLuck,

    Yes,
    No,

    /// <summary>Answers thanks.</summary>
    Welcome,

    /// <summary>Answers anything that wasn't understood.</summary>
    Aye,

    /// <summary>Chats among guild members, without an occasion.</summary>
    SmallTalk,

    /// <summary>Introduces a replay that the captain shares with the guild.</summary>
    LookAtThis,
}
