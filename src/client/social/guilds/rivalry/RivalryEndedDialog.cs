/*
 * Fills a popup from the final leaderboard of a rivalry and records that rivalry as shown once the
 * popup has been seen.
 */
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;

namespace Zorth.Client.Social.Guilds;

/// <summary>Tells the player once that the rivalry is over and the prize can be claimed.</summary>
public sealed class RivalryEndedDialog : Dialog
{
    [Bound] private TextLocalizer m_place = null!;
    private uint m_rivalryID;

    public static RivalryEndedDialog Create(GuildRivalryLeaderboard leaderboard)
    {
        var dialog = GetInstance<RivalryEndedDialog>(DialogAssets.Require(nameof(RivalryEndedDialog)));
        dialog.m_rivalryID = leaderboard.rivalry_id;
        // FindIndex gives -1 if the own guild has no entry, which hides the place. Index 2 of 10
        // entries reads as place 3 of 10.
        var own = leaderboard.entries.FindIndex(RivalryEntry.IsOwn);
        dialog.m_place.Object.Active = own >= 0;
        dialog.m_place.SetArguments(own + 1, leaderboard.entries.Count);
        return dialog;
    }

    /// <summary>
    /// Math.Max keeps the highest id, so seeing rivalry 4 after 7 leaves 7.
    /// </summary>
    public override void Seen() => RivalryController.ShownRivalryPopup = Math.Max(RivalryController.ShownRivalryPopup, (int)m_rivalryID);

    public void ShowRivalryView() => GuildUI.ShowRivalryView();
}
