namespace Zorth.Practice;

/// <summary>Decides how a simulated captain fights and chats.</summary>
public enum Personality
{
    /// <summary>Keeps to the plan and says little.</summary>
    Calm,

    /// <summary>Goes in close, after the strongest; loud and full of exclamation marks.</summary>
    Bold,

    /// <summary>Fights from afar and behind others; thinks before it speaks.</summary>
    Wary,

    /// <summary>Stays near its mates and asks how things are.</summary>
    Kind,

    /// <summary>After the weak and the last hit; teases.</summary>
    Sly,
}
