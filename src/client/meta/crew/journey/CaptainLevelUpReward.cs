using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>One thing that a captain level opens.</summary>
public sealed class CaptainLevelUpReward : Behaviour
{
    [Bound] private Image m_icon = null!;
    [Bound] private TextLocalizer m_text = null!;

    public void Prepare(CaptainLevelRewardRow row)
    {
        m_text.SetTextAndArguments(row.Text);
        m_icon.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
    }
}
