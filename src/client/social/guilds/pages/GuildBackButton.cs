/*
 * Hides the guild view at once, or only after a confirmation while there are quests left to
 * choose.
 */
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Guilds;

/// <summary>Closes the guild's pages. Asks first if the player could select a quest but hasn't.</summary>
public sealed class GuildBackButton : Behaviour
{
    [Bound] private SceneObject m_view = null!;

    public void OnClick()
    {
        // Any one of these conditions makes the question pointless. The order matters: selectable
        // quests are counted only once a guild and its quest state are known and nothing is
        // selected.
        if (GroupController.Instance?.GuildInfo == null || QuestsController.SelectedQuests.Count > 0 || QuestsController.GuildQuestState == null || QuestsController.CountSelectableQuests() == 0)
        {
            m_view.Active = false;
            return;
        }
        var dialog = ConfirmationDialog.Create();
        dialog.SetTitle("MT_GUILD_QUESTS");
        dialog.SetText("MI_NO_QUEST_SELECTED_EXIT");
        dialog.SetButtonText("MB_EXIT");
        dialog.SetOk(() =>
        {
            dialog.Close();
            m_view.Active = false;
        });
        dialog.Show();
    }
}
