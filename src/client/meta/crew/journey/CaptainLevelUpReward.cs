using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>One thing that a captain level opens.</summary>
public sealed class CaptainLevelUpReward : Behaviour
{
    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_text = null!;
    [Bound] private SceneObject? m_forSale;
    private CaptainLevelRewardRow? m_row;

    protected override void OnEnable() => ShowSale();

    private void ShowSale() => m_forSale?.Active = m_row != null && CaptainUnlocks.IsForSale(m_row);

    public void Prepare(CaptainLevelRewardRow row)
    {
        m_row = row;
        ShowSale();
        m_text.SetTextAndArguments(row.Text);
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
    }
}
