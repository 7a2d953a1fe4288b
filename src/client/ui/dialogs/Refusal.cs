namespace Zorth.Client.Ui;

/// <summary>Shows a message that the server has refused a request, and that the player has lost nothing.</summary>
internal static class Refusal
{
    public static void Tell(string text = "MI_NOTHING_LOST", string title = "MT_ERROR")
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle(title);
        dialog.SetText(text);
        dialog.SetButtonText("MB_OK");
        dialog.SetOkToClose();
        dialog.Show();
    }

    /// <summary>Closes a dialog that celebrates something which the server has refused, and shows the message.</summary>
    public static void End(MomentDialog dialogToClose)
    {
        dialogToClose.Pop();
        Tell();
    }
}
