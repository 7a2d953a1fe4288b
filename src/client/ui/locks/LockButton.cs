using System.Collections;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Tables;
using Zorth.UI;

namespace Zorth.Meta;

/// <summary>A lock over a door of the harbour until the captain reaches its level. A tap on it tells what is behind.</summary>
public sealed class LockButton : Behaviour
{
    [Bound] private Unlock.Bit m_unlock = Unlock.Bit.NONE;
    [Bound] private Image? m_button;
    [Bound] private SceneObject m_lockGroup = null!;

    /// <summary>What the lock takes the place of.</summary>
    [Bound] private List<SceneObject> m_iconGroup = [];
    [Bound] private TextLocalizer m_unlockLevelText = null!;
    [Bound] private Sprite? m_buttonActiveGraphic;
    [Bound] private Sprite? m_buttonLockedGraphic;
    private int? m_unlockLevel;

    public bool IsLocked => m_unlockLevel is { } level && Captain.Level < level;

    protected override void OnCreate()
    {
        m_unlockLevel = StaticData.GetUnlockLevel(m_unlock);
        if (m_unlockLevel is { } level)
            m_unlockLevelText.SetArguments(level);
    }

    protected override void OnEnable()
    {
        this.Listen(Captain.OnCaptainLevelChanged, Prepare);
        Prepare();
        StartRoutine(PrepareAtArrival());
    }

    /// <summary>The harbour's screen stands before the server has told who comes.</summary>
    private IEnumerator PrepareAtArrival()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        Prepare();
    }

    public void Prepare()
    {
        m_lockGroup.Active = IsLocked;
        foreach (var part in m_iconGroup)
            part.Active = !IsLocked;
        if (m_button != null)
            m_button.Sprite = IsLocked ? m_buttonLockedGraphic : m_buttonActiveGraphic;
    }

    public void OnClick()
    {
        var dialog = m_unlock switch
        {
            Unlock.Bit.DAILY_QUESTS => FeatureLockedDialog.Create().PrepareDailyQuests(),
            Unlock.Bit.CALENDAR => FeatureLockedDialog.Create().PrepareCalendar(),
            Unlock.Bit.GUILDS => FeatureLockedDialog.Create().PrepareGuilds(),
            Unlock.Bit.TALENTS => FeatureLockedDialog.Create().PrepareTalents(),
            Unlock.Bit.SEASONS => FeatureLockedDialog.Create().PrepareSeasons(),
            Unlock.Bit.SKINS => FeatureLockedDialog.Create().PrepareSkins(),
            _ => null,
        };
        dialog?.ShowAlone();
    }
}
