namespace Zorth.Client.Platform;

/// <summary>What a phone's system lets the player decide: whether the game may show notices, use the microphone and the like. It answers on the main thread.</summary>
public interface IAndroidPermissions
{
    void Initialize();
    void Shutdown();

    /// <summary>Whether the player has granted it.</summary>
    bool CheckPermission(string permission);

    /// <summary>The system would ask the player again, and advises to say first what for.</summary>
    bool ShouldShowRequestPermissionRationale(string permission);

    /// <summary>Has the system ask the player.</summary>
    /// <param name="answered">Takes whether it was granted.</param>
    void RequestPermission(string permission, Action<bool> answered);

    /// <summary>Opens the game's page in the system's settings.</summary>
    void OpenSettings();
}
