using Zorth.Engine;

namespace Zorth.Client.Platform;

public static class ClipboardTool
{
    public static void ExportString(string exportData, SceneObject? copiedAlertPrefab)
    {
        Device.Clipboard = exportData;
        copiedAlertPrefab?.Copy().Require<AlertBox>().ShowAlert(() => Log.Info("Copied a text to the clipboard"));
    }
}
