namespace Zorth.Client.Startup;

/// <summary>A permission that the game needs.</summary>
/// <param name="Message">The id of the text that explains it.</param>
/// <param name="URL">A page that tells more.</param>
public sealed record PermissionInfo(string Permission, string Message, string URL)
{
    /// <summary>Reads what templates write, such as "android.permission.RECORD_AUDIO MI_MICROPHONE https://…".</summary>
    public static PermissionInfo Parse(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries) is [var permission, var message, var url]
        ? new PermissionInfo(permission, message, url)
        : throw new FormatException($"\"{text}\" is no permission with its text and page");
}
