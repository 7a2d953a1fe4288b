using Zorth.Engine;

namespace Zorth.Client.Platform;

public static class ClipboardTool
{
    /// <summary>Copies a text to the clipboard.</summary>
    /// <param name="copiedAlertPrefab">The template of an alert that tells the player so.</param>
    public static void ExportString(string exportData, SceneObject? copiedAlertPrefab)
    {
        Device.Clipboard = exportData;
        copiedAlertPrefab?.Copy().Require<AlertBox>().ShowAlert(() => Log.Info("Copied a text to the clipboard"));
    }
}
