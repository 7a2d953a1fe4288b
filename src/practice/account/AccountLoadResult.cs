namespace Zorth.Practice;

/// <summary>Tells how much of the stored account could be loaded.</summary>
public enum AccountLoadResult
{
    /// <summary>The whole account was loaded, or there is none yet.</summary>
    Whole,

    /// <summary>The file is damaged or missing; the copy from the save before was loaded.</summary>
    LastCopy,

    /// <summary>No file is intact; all values that could still be read were loaded.</summary>
    Salvaged,

    /// <summary>There was an account, but nothing of it can be read.</summary>
    Lost,

    /// <summary>The system denies access to the file, which may belong to another user. It isn't changed, and nothing is saved.</summary>
    Inaccessible,

    /// <summary>A newer version of the game wrote the file, in a format that this one doesn't know. It isn't changed, and nothing is saved.</summary>
    TooNew,
}
