namespace Zorth.Client.Ui;

/// <summary>Tells that the server would not do what was asked for, and that nothing is lost.</summary>
internal static class Refusal
{
    public static void Tell(string text = "MI_NOTHING_LOST")
    {
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_ERROR");
        dialog.SetText(text);
        dialog.SetButtonText("MB_OK");
        dialog.SetOkToClose();
        dialog.Show();
    }

    /// <summary>Ends a moment that celebrates what the server would not do.</summary>
    public static void End(MomentDialog moment)
    {
        moment.Pop();
        Tell();
    }
}
