using System.Numerics;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Meta.Crews;

/// <summary>One thing that a captain level opens.</summary>
public sealed class CaptainLevelUpReward : Behaviour
{
    /// <summary>The name moves up for what stands below it.</summary>
    private const float RoomForSale = 18;

    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject? m_forSale;
    private CaptainLevelRewardRow? m_row;
    private Vector2? m_place;

    protected override void OnEnable() => ShowSale();

    private void ShowSale()
    {
        if (m_forSale == null)
            return;
        m_forSale.Active = m_row != null && CaptainUnlocks.IsForSale(m_row);
        m_place ??= m_text.Object.Rect.AnchoredPosition;
        m_text.Object.Rect.AnchoredPosition = m_place.Value + new Vector2(0, m_forSale.Active ? RoomForSale : 0);
    }

    public void Prepare(CaptainLevelRewardRow row)
    {
        m_row = row;
        ShowSale();
        m_text.SetTextAndArguments(row.Text);
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
    }
}
