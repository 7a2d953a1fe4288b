using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.DevTools;

/// <summary>Lists the accounts that the login service knows for this player. A click on one restarts the game with it.</summary>
public sealed class AccountSelectionPanel : Behaviour
{
    private const float Width = 800, Height = 50;

    [Bound] private DebugButton m_buttonPrefab = null!;

    protected override void OnEnable()
    {
        Object.DestroyChildren();
        foreach (var (i, account) in (Bootstrap.Instance?.Accounts ?? []).Index())
        {
            var button = m_buttonPrefab.Object.Copy(Object, account.AccountID);
            button.Rect.SetInset(RectEdge.Left, 0, Width);
            button.Rect.SetInset(RectEdge.Top, Height * i, Height);
            // Small enough for a long id.
            button.GetInChildren<Label>()!.Size = 26;
            button.Active = true;
            var name = account.DisplayName.Length > 0 ? account.DisplayName : "Guest";
            button.Require<DebugButton>().Prepare(Markup.Escape($"{name} Lv{account.Level} ({account.AccountID})"), _ => Select(account.AccountID), false);
        }
    }

    private bool Select(string id)
    {
        Log.Info($"setting selected account to {id}");
        Bootstrap.Instance?.SelectedAccount = id;
        Object.Active = false;
        AppController.Instance?.Reboot();
        return true;
    }
}
