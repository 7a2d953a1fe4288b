/*
 * Fills a dialog with both players' names and ratings, the gap between them and the largest gap
 * allowed. Create makes the instance and prepares it, but the caller must still show it.
 */
using System.Globalization;
using Zorth.Client.Accounts;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Fleets;

/// <summary>Explains that two players can't form a fleet because their ratings differ too much.</summary>
public sealed class CannotFleetUpDialog : Dialog
{
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private Label m_ownInfamy = null!;
    [Bound] private Label m_friendInfamy = null!;
    [Bound] private Label m_ownName = null!;
    [Bound] private Label m_friendName = null!;
    [Bound] private TextLocalizer m_difference = null!;

    /// <param name="clamp">Ratings above this count as equal to it.</param>
    public static CannotFleetUpDialog Create(uint friendID, float currentRating, float maxDifference, float clamp)
    {
        var dialog = GetInstance<CannotFleetUpDialog>(DialogAssets.Require(nameof(CannotFleetUpDialog)));
        dialog.Prepare(friendID, currentRating, maxDifference, clamp);
        return dialog;
    }

    private static uint Show(Label label, float rating, float clamp)
    {
        // Math.Max keeps the upper bound from falling below 0, where Math.Clamp would throw. With
        // a clamp of 3000, a rating of 3200 shows as 3000 with a plus sign and returns 3000, while
        // 2999.7 shows as 2999.
        var shown = (uint)Math.Clamp(rating, 0, Math.Max(0, clamp));
        label.Text = shown.ToString(CultureInfo.InvariantCulture) + (rating >= clamp ? "<color=white>+</color>" : "");
        return shown;
    }

    private void Prepare(uint friendID, float currentRating, float maxDifference, float clamp)
    {
        var name = KnownPlayers.KnownUserNames.GetValueOrDefault(friendID, "?");
        var (own, other) = (Show(m_ownInfamy, Captain.EffectiveInfamy, clamp), Show(m_friendInfamy, currentRating, clamp));
        // Uses the numbers as shown, so the gap agrees with the labels. The cast to long keeps
        // 1200 minus 3000 from wrapping around as uint; the result is 1800.
        m_difference.SetArguments(Math.Abs((long)own - other), (int)maxDifference);
        m_ownName.Text = PlayerName.Name;
        m_friendName.Text = name;
        m_text.SetArguments(name);
    }

    public void OkClicked() => Close();
}
