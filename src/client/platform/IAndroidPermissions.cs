namespace Zorth.Client.Platform;

/// <summary>The permissions that a phone's system lets the player grant, such as to show notifications or to use the microphone. Callbacks come on the main thread.</summary>
public interface IAndroidPermissions
{
    void Initialize();
    void Shutdown();

    /// <summary>Whether the player has granted a permission.</summary>
    bool CheckPermission(string permission);

    /// <summary>Whether the game should first explain why it needs the permission. False once the player has told the system never to ask again.</summary>
    bool ShouldShowRequestPermissionRationale(string permission);

    /// <summary>Lets the system ask the player for a permission.</summary>
    /// <param name="answered">Called with whether the permission was granted.</param>
    void RequestPermission(string permission, Action<bool> answered);

    /// <summary>Opens the game's page in the system's settings.</summary>
    void OpenSettings();
}
