using Zorth.UI;

namespace Zorth.Social;

/// <summary>A dialog about the player's guild. It goes when the player leaves, also from below others.</summary>
public abstract class MembersDialog : Dialog
{
    protected override void OnCreate() => this.Listen(GroupController.OnGroupLeft, _ => Leave());

    /// <summary>Takes this dialog away and no other.</summary>
    protected void Leave()
    {
        if (DialogManager.Instance is not { } manager || !manager.HasDialog(Object))
            return;
        if (manager.TopMostDialog == this)
        {
            manager.PopDialog();
            return;
        }
        manager.RemoveDialog(Object);
        DialogManager.CloseDialog(this);
    }
}
