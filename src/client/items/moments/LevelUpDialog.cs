using System.Collections;
using System.Globalization;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>Counts up to the new level of an item or ship, then shows what it has improved.</summary>
public abstract class LevelUpDialog : MomentDialog
{
    private const float LevelUpAnimationScale = 1.6f;

    /// <summary>Only every tenth level, with which a new stage begins, is celebrated with more effects.</summary>
    private const int LevelsPerCelebration = 10;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Label m_levelText = null!;
    [Bound] private SceneObject m_levelBadge = null!;
    [Bound] private SceneObject m_numbers = null!;
    [Bound] private List<SceneObject> m_feast = [];
    [Bound] private Image m_attributeImage = null!;
    [Bound] private TextLocalizer m_attributeName = null!;
    [Bound] private Label m_attributeValue = null!;
    [Bound] private Label m_attributeIncrease = null!;
    private Func<bool>? m_isStillValid;
    private int m_level, m_newLevel;
    private float m_startValue, m_endValue;
    private string m_valueName = "";

    /// <param name="isStillValid">Whether the thing still has its new level. If it hasn't, the server has refused it, and the dialog closes.</param>
    protected void Prepare(Func<bool> isStillValid, string name, int oldLevel, int newLevel, float oldValue, float newValue, Sprite? attributeSprite, string valueName)
    {
        (m_isStillValid, m_level, m_newLevel, m_startValue, m_endValue, m_valueName) = (isStillValid, oldLevel, newLevel, oldValue, newValue, valueName);
        foreach (var part in m_feast)
            part.Active = newLevel / LevelsPerCelebration > oldLevel / LevelsPerCelebration;
        m_name.SetTextAndArguments(name);
        m_attributeName.SetTextAndArguments(valueName);
        m_attributeImage.Sprite = attributeSprite;
        m_attributeIncrease.SetText(() => TextLocalizer.Fill(Localization.Instance.Get(valueName + "_DELTA_PROGRESS"), [newValue - oldValue]));
        // A value that is shown whole doesn't grow with each level.
        m_attributeIncrease.Object.Active = newValue != oldValue;
        ShowValue(0);
        ShowLevel();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        this.Listen(InventoryController.OnItemUpdate, ItemUpdated);
    }

    private void ItemUpdated(InventoryItemBase item)
    {
        if (m_isStillValid?.Invoke() == false)
            Refusal.End(this);
    }

    private void ShowLevel() => m_levelText.Text = m_level.ToString(CultureInfo.InvariantCulture);

    private void ShowValue(float share) =>
        m_attributeValue.SetText(() => TextLocalizer.Fill(Localization.Instance.Get(m_valueName + "_VALUE_ONLY"), [m_startValue + (m_endValue - m_startValue) * share]));

    /// <summary>Called for each level that is counted.</summary>
    protected virtual void OnLevelIncreased() { }

    protected override IEnumerator Play()
    {
        m_numbers.Active = false;
        yield return new WaitForSecondsResultsScreen(0.5f);
        while (m_level < m_newLevel)
        {
            yield return new WaitForSecondsResultsScreen(0.2f);
            AudioPlayerWrapper.PostEvent(StarSound(m_level));
            m_level++;
            ShowLevel();
            Pulse(m_levelBadge.Transform, LevelUpAnimationScale);
            OnLevelIncreased();
        }
        yield return new WaitForSecondsResultsScreen(0.5f);
        m_numbers.Active = true;
        Pulse(m_numbers.Transform, LevelUpAnimationScale);
        yield return new WaitForSecondsResultsScreen(0.6f);
        yield return Count(ShowValue);
    }
}
