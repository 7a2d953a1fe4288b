using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>Shows a feature or ship that a player level unlocks.</summary>
public sealed class CaptainLevelUpReward : Behaviour
{
    /// <summary>How far the name moves up if there is a note below it.</summary>
    private const float NoteHeight = 18;

    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject? m_forSale;
    private CaptainLevelRewardRow? m_row;
    private Vector2? m_place;

    protected override void OnEnable() => ShowSale();

    /// <summary>Shows a note if the reward still has to be bought.</summary>
    private void ShowSale()
    {
        if (m_forSale == null)
            return;
        m_forSale.Active = m_row != null && CaptainUnlocks.IsForSale(m_row);
        m_place ??= m_text.Object.Rect.AnchoredPosition;
        m_text.Object.Rect.AnchoredPosition = m_place.Value + new Vector2(0, m_forSale.Active ? NoteHeight : 0);
    }

    public void Prepare(CaptainLevelRewardRow row)
    {
        m_row = row;
        ShowSale();
        m_text.SetTextAndArguments(row.Text);
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
    }
}
