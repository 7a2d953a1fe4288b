namespace Zorth.Meta;

/// <summary>The local player's name, and the tag by which others find the player.</summary>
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

    public static string? Tag { get; set; }

    public static string Format(string name, string? guild) => string.IsNullOrEmpty(guild) ? name : $"{name} [{guild}]";
}
