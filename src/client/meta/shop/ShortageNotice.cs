using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>Tells what is missing when the player can't pay; a tap on it tells where to find it.</summary>
internal static class ShortageNotice
{
    public static void Connect() => ZorthResources.Shortage ??= Show;

    private static void Show(IReadOnlyList<Price> missing, Action goOn, Action? close)
    {
        if (!ConfirmationDialog.Available)
        {
            close?.Invoke();
            return;
        }
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_BUY_MISSING_RESOURCES");
        dialog.SetText("MI_BUY_MISSING_RESOURCES");
        dialog.SetButtonText("MB_OK");
        dialog.Price!.Prepare(missing[0]);
        dialog.ShowPrice(true);
        dialog.SetClose(close == null ? null : () => close());
        dialog.SetOk(dialog.Close);
        dialog.Show();
    }
}
