using Zorth.Client.Ui;

namespace Zorth.Client.Social.Guilds;

/// <summary>Base of dialogs about the player's guild. They close by themselves when the player leaves it.</summary>
public abstract class MembersDialog : Dialog
{
    protected override void OnCreate() => this.Listen(GroupController.OnGroupLeft, _ => Pop());
}
