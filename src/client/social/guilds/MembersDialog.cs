using Zorth.Client.Ui;

namespace Zorth.Client.Social.Guilds;

/// <summary>A dialog about the player's guild. It goes when the player leaves, also from below others.</summary>
public abstract class MembersDialog : Dialog
{
    protected override void OnCreate() => this.Listen(GroupController.OnGroupLeft, _ => Pop());
}
