namespace Zorth.Meta;

/// <summary>The local player's name and guild tag.</summary>
public static class PlayerName
{
    private static string m_name = "";

    public static ZorthEvent NameChanged = new();

    public static string Name
    {
        get => m_name;
        set
        {
            m_name = value;
            NameChanged.Invoke();
        }
    }

    /// <summary>Null or empty without a guild.</summary>
    public static string? Tag { get; set; }

    public static string Format(string name, string? guild) => string.IsNullOrEmpty(guild) ? name : $"{name} [{guild}]";
}
