/*
 * Shows one skill as a button: SetSkill fills in what stays fixed, such as picture, border and
 * tier, and OnUpdate asks the skill in each frame for its cooldown, reload time and shots.
 * OnUpdate uses the skill without a null check, so SetSkill must come first, as it does in Create.
 * Pointer events are passed on to the action given to SetClickAction. Selection is decided outside
 * and arrives through SetSelected.
 */
using System.Globalization;
using Zorth.Client.Audio;
using Zorth.Client.Battle.Combat;
using Zorth.Client.Platform;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>The button of a weapon or ability on the bar. It shows the cooldown and the shots that are left.</summary>
public sealed class SkillIcon : Behaviour, ISkillIcon, IPointerPress, IPointerRelease
{
    /// <summary>Raised when the player selects a weapon.</summary>
    public static ZorthEvent OnSelect = new();

    [Bound] private Image m_background = null!;
    [Bound] private Image m_item = null!;
    [Bound] private Image m_border = null!;
    [Bound] private Image m_tier = null!;
    [Bound] private Image m_cooldown = null!;
    [Bound] private SceneObject m_highlight = null!;
    [Bound] private SceneObject m_ammo = null!;
    [Bound] private Pips m_shots = null!;

    /// <summary>Shows the seconds until it has reloaded.</summary>
    [Bound] private Label m_seconds = null!;
    [Bound] private SceneObject m_key = null!;
    [Bound] private Label m_keyCap = null!;
    private Skill m_skill = null!;
    private Action? m_onClick;
    /// <summary>
    /// The number that the label shows now, so that ShowSeconds acts only on a change.
    /// </summary>
    private int m_shownSeconds;

    public Skill Skill => m_skill;

    public static SkillIcon? Create(Skill skill)
    {
        if (ResourcesCache.Load<SceneObject>("SkillIcon")?.CopyDetached() is not { } made)
            return null;
        var icon = made.Require<SkillIcon>();
        icon.SetSkill(skill);
        return icon;
    }

    public void SetSkill(Skill skill)
    {
        m_skill = skill;
        // Starting from 0 keeps a skill that is already loaded from playing the reload sound at
        // the first update.
        m_shownSeconds = 0;
        m_seconds.Text = "";
        m_ammo.Active = skill.Static.HasClip;
        // Without an item row the colours, picture and tier stay as they are; the ammo display is
        // already set by then.
        if (BaseItemRow.GetRow<ItemRow>(skill.Dynamic.item_type_id) is not { } row)
            return;
        if (SlotTypeRow.Get(row.SlotCategory) is { } slot)
            m_background.Colour = slot.ItemBackgroundColour;
        m_item.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
        m_border.Colour = BorderColour(row.Rarity);
        m_tier.Object.Active = row.Evolution > 1;
        if (row.Evolution > 1)
            m_tier.Sprite = SceneAssets.Get<Sprite>($"items/item_tier_{row.Evolution}");
    }

    private static Colour BorderColour(int rarity) => Colour.Parse(rarity switch { 2 => "#5CBF6A", 3 => "#3E9BE9", 4 => "#A566E8", 5 => "#FFBA30", _ => "#B8C4CC" });

    /// <summary>Shows the key that does the same as a click.</summary>
    public void ShowKey(string key)
    {
        m_key.Active = true;
        m_keyCap.Text = key;
    }

    public void SetClickAction(Action action) => m_onClick = action;

    public void SetSelected(bool selected, bool organic)
    {
        m_highlight.Active = selected;
        // The event depends on this flag alone: a caller that passes false changes the highlight
        // without raising it.
        if (organic)
            OnSelect.Invoke();
    }

    /// <summary>
    /// The click action runs on both press and release. This is true only during the call for the
    /// press, so the action can read it to tell the two apart.
    /// </summary>
    public bool IsBeingPressed { get; private set; }

    public void OnPointerPress(PointerEvent e)
    {
        IsBeingPressed = true;
        m_onClick?.Invoke();
        IsBeingPressed = false;
    }

    public void OnPointerRelease(PointerEvent e) => m_onClick?.Invoke();

    protected override void OnUpdate()
    {
        m_cooldown.Fill = m_skill.VisualCooldown();
        // Rounded up, so 2.1 seconds show as 3 and 0.4 as 1, and the label isn't cleared before
        // reloading is over.
        ShowSeconds((int)MathF.Ceiling(m_skill.ReloadSeconds()));
        if (m_skill.VisualShotsRemaining() is { } shots)
            (m_shots.Count, m_shots.Filled) = ((int)(m_skill.ClipSize() ?? 1), (int)shots);
    }

    private void ShowSeconds(int seconds)
    {
        if (seconds == m_shownSeconds)
            return;
        // Reached only when the count changes from another number to 0, so the sound plays once
        // per reload.
        if (seconds == 0)
            AudioPlayerWrapper.PostEvent(AudioSettings.Instance?.WeaponReloadEvent);
        m_shownSeconds = seconds;
        m_seconds.Text = seconds > 0 ? seconds.ToString(CultureInfo.InvariantCulture) : "";
    }
}
