using System.Collections;
using System.Numerics;
using Zorth.Client.Accounts;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Ui;

/// <summary>A lock over a button of the harbour until the captain reaches its level. A click on it describes the locked feature.</summary>
public sealed class LockButton : Behaviour
{
    private const float BeforeFall = 0.4f, FallSeconds = 0.8f, PopSeconds = 0.3f;

    [Bound] private Unlock.Bit m_unlock = Unlock.Bit.NONE;
    [Bound] private SceneObject m_lockGroup = null!;

    /// <summary>A button with a picture for each state; one that a style draws needs none.</summary>
    [Bound] private Image? m_button;
    [Bound] private Sprite? m_buttonActiveGraphic;
    [Bound] private Sprite? m_buttonLockedGraphic;

    /// <summary>Objects that are hidden while the lock is shown.</summary>
    [Bound] private List<SceneObject> m_iconGroup = [];
    [Bound] private TextLocalizer m_unlockLevelText = null!;
    private int? m_unlockLevel;
    private Routine? m_opening;

    /// <summary>The features that the player has seen locked: only their locks open with an animation.</summary>
    private sealed class SeenLocked : HashSet<Unlock.Bit>;

    private static SeenLocked Seen => Account.Current.Get<SeenLocked>();

    public bool IsLocked => m_unlockLevel is { } level && Captain.Level < level;

    protected override void OnCreate()
    {
        m_unlockLevel = StaticData.GetUnlockLevel(m_unlock);
        if (m_unlockLevel is { } level)
            m_unlockLevelText.SetArguments(level);
    }

    protected override void OnEnable()
    {
        m_opening = null;
        this.Listen(Captain.OnCaptainLevelChanged, Prepare);
        Prepare();
        StartRoutine(PrepareAtArrival());
    }

    /// <summary>Updates the lock once the map is shown: only then is the captain's level known.</summary>
    private IEnumerator PrepareAtArrival()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown);
        Prepare();
    }

    public void Prepare()
    {
        if (IsLocked && Account.Current.IsMapShown)
            Seen.Add(m_unlock);
        var opens = !IsLocked && Seen.Contains(m_unlock);
        Show(IsLocked || opens);
        if (opens && m_opening is not { HasEnded: false })
            m_opening = StartRoutine(Open());
    }

    private void Show(bool locked)
    {
        m_lockGroup.Active = locked;
        foreach (var part in m_iconGroup)
            part.Active = !locked;
        m_button?.Sprite = locked ? m_buttonLockedGraphic : m_buttonActiveGraphic;
    }

    /// <summary>Plays the opening as soon as no dialog covers the button: the lock falls, and the icons behind it pop up.</summary>
    private IEnumerator Open()
    {
        yield return Wait.Until(() => Account.Current.IsMapShown && DialogManager.Instance is not { DialogsInStack: > 0 });
        yield return Wait.Seconds(BeforeFall);
        Seen.Remove(m_unlock);
        m_lockGroup.Get<Animator>()?.SetTrigger("fall");
        yield return Wait.Seconds(FallSeconds);
        Show(IsLocked);
        if (m_iconGroup is not [var model, ..])
            yield break;
        for (var t = 0f; t < 1; t += GameTime.Delta / PopSeconds)
        {
            model.Transform.LocalScale = new Vector3(t < 0.6f ? 0.3f + 1.5f * t : 1.5f - 0.5f * t);
            yield return null;
        }
        model.Transform.LocalScale = Vector3.One;
    }

    public void OnClick()
    {
        if (!IsLocked)
            return;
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
