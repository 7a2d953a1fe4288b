namespace Zorth.Client.Startup;

/// <summary>A permission with the id of the text that says what it is for, and the address of a page that tells more.</summary>
public sealed record PermissionInfo(string Permission, string Message, string URL)
{
    /// <summary>"android.permission.RECORD_AUDIO MI_MICROPHONE https://…", as templates write it.</summary>
    public static PermissionInfo Parse(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries) is [var permission, var message, var url]
        ? new PermissionInfo(permission, message, url)
        : throw new FormatException($"\"{text}\" is no permission with its text and page");
}
