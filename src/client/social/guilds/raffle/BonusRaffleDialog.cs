/*
 * Builds one GuildRaffleEntry for each slot of a raffle, all inside Create, and leaves it to the
 * caller to show the dialog.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>Lists the prizes of the bonus raffle.</summary>
public sealed class BonusRaffleDialog : Dialog
{
    [Bound] private SceneObject m_raffleEntryPrefab = null!;
    [Bound] private SceneObject m_raffleEntryLayout = null!;

    /// <param name="legendary">Whether the prizes are shown in gold.</param>
    public static BonusRaffleDialog Create(RaffleState.Raffle raffle, bool legendary)
    {
        var dialog = GetInstance<BonusRaffleDialog>(DialogAssets.Require(nameof(BonusRaffleDialog)));
        // Clears the layout first, so that nothing already in it stands among the new prizes.
        dialog.m_raffleEntryLayout.DestroyChildren();
        foreach (var slot in raffle.slots)
        {
            var entry = dialog.m_raffleEntryPrefab.Copy(dialog.m_raffleEntryLayout).Require<GuildRaffleEntry>();
            // Makes the copy visible even if the prefab is inactive.
            entry.Object.Active = true;
            entry.Prepare(slot, legendary);
        }
        return dialog;
    }
}
