/*
 * Builds and shows a confirmation that something is locked, worded by the caller's text.
 */
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>Says from which captain level on something opens.</summary>
public static class FeatureLock
{
    public static void Show(string textId, int level)
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_FEATURE_LOCKED");
        // The level goes in as the text's argument, not as part of its ID.
        dialog.SetText(textId, level);
        dialog.SetButtonText("MB_OK");
        dialog.SetOkToClose();
        dialog.SetClose(dialog.Pop);
        dialog.Show();
    }
}
