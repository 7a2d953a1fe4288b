using System.Collections;
using System.Globalization;
using Zorth.Client.Audio;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Items;

namespace Zorth.Client.Items;

/// <summary>Counts a level up, then what it has brought.</summary>
public abstract class LevelUpDialog : MomentDialog
{
    private const float LevelUpAnimationScale = 1.6f;

    /// <summary>Each level is worth little more than one in a hundred; the tenth, and with it the next stage, is a feast.</summary>
    private const int LevelsToAFeast = 10;

    [Bound] private TextLocalizer m_name = null!;
    [Bound] private Label m_levelText = null!;
    [Bound] private SceneObject m_levelBadge = null!;
    [Bound] private SceneObject m_numbers = null!;
    [Bound] private List<SceneObject> m_feast = [];
    [Bound] private Image m_attributeImage = null!;
    [Bound] private TextLocalizer m_attributeName = null!;
    [Bound] private Label m_attributeValue = null!;
    [Bound] private Label m_attributeIncrease = null!;
    private Func<bool>? m_isTrue;
    private int m_level, m_newLevel;
    private float m_startValue, m_endValue;
    private string m_valueName = "";

    /// <param name="isTrue">Whether the thing still has its new level: the server may not have it.</param>
    protected void Prepare(Func<bool> isTrue, string name, int oldLevel, int newLevel, float oldValue, float newValue, Sprite? attributeSprite, string valueName)
    {
        (m_isTrue, m_level, m_newLevel, m_startValue, m_endValue, m_valueName) = (isTrue, oldLevel, newLevel, oldValue, newValue, valueName);
        foreach (var part in m_feast)
            part.Active = newLevel / LevelsToAFeast > oldLevel / LevelsToAFeast;
        m_name.SetTextAndArguments(name);
        m_attributeName.SetTextAndArguments(valueName);
        m_attributeImage.Sprite = attributeSprite;
        m_attributeIncrease.SetText(() => TextLocalizer.Fill(Localization.Instance.Get(valueName + "_DELTA_PROGRESS"), [newValue - oldValue]));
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
        if (m_isTrue?.Invoke() == false)
            Refusal.End(this);
    }

    private void ShowLevel() => m_levelText.Text = m_level.ToString(CultureInfo.InvariantCulture);

    private void ShowValue(float share) =>
        m_attributeValue.SetText(() => TextLocalizer.Fill(Localization.Instance.Get(m_valueName + "_VALUE_ONLY"), [m_startValue + (m_endValue - m_startValue) * share]));

    /// <summary>A level has just been counted.</summary>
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
