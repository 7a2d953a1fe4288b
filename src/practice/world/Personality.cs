namespace Zorth.Practice;

/// <summary>Decides what a simulated captain writes in chats, and a little how they fight.</summary>
public enum Personality
{
    /// <summary>Writes briefly and calmly.</summary>
    Calm,

    /// <summary>Fights from closer by, and hardly prefers damaged opponents; writes loudly.</summary>
    Bold,

    /// <summary>Fights from farther away; writes doubtfully.</summary>
    Wary,

    /// <summary>Writes warmly, and asks how others are.</summary>
    Kind,

    /// <summary>Prefers damaged opponents; teases others.</summary>
    Sly,
}
