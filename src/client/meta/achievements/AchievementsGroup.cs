/*
 * Opens its group's page on a click and shows how many of the group's achievements are complete,
 * as counted by AchievementsDialogTab and refreshed on each change that the controller reports.
 */
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Meta.Achievements;

/// <summary>A button that opens a group of achievements and shows how many are complete.</summary>
public sealed class AchievementsGroup : DialogTabButtonBase, IPointerClick
{
    [Bound] private Achievement.Group m_group;
    [Bound] private SceneObject m_chosen = null!;
    [Bound] private TextLocalizer m_counter = null!;
    [Bound] private SceneObject m_page = null!;

    public override void SetActive(bool active)
    {
        base.SetActive(active);
        m_chosen.Active = active;
    }

    protected override void OnEnable()
    {
        this.Listen(AchievementsController.OnChanged, Refresh);
        // On enabling, the mark is taken from the page itself; later changes arrive through
        // SetActive.
        m_chosen.Active = m_page.Active;
        Refresh();
    }

    private void Refresh()
    {
        var (done, all) = AchievementsDialogTab.Count(m_group);
        m_counter.SetArguments(done, all);
    }

    public void OnPointerClick(PointerEvent e)
    {
        Get<ButtonSound>()?.PlaySound();
        // Only the page is activated here; the mark follows in SetActive.
        m_page.Active = true;
    }
}
