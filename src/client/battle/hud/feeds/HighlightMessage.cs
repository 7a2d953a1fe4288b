/*
 * Displays one medal banner and plays its sound. HighlightMessages makes an inactive copy, calls
 * Init and activates it when its turn comes, so OnEnable runs with the group and priority that
 * Init has stored. ShowNext and Remove only pass this banner back to that queue, which activates
 * the next one or destroys this one.
 */
using Zorth.Client.Audio;
using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Tables;

namespace Zorth.Client.Battle.Hud;

/// <summary>The banner of a medal. Its animation calls <see cref="ShowNext"/> when the next one may appear, and <see cref="Remove"/> at its end.</summary>
public sealed class HighlightMessage : Behaviour
{
    internal const int Medal = 4, Record = 5;
    private const uint LastVoicedPriority = 5;
    private const string HighlightAudioEventName = "ui/achievement/inbattle_medal{0}";
    private const string RecordAudioEventName = "ui/achievement/inbattle_record_medal_gain";

    [Bound] private Image m_sprite = null!;
    [Bound] private TextLocalizer m_text = null!;
    private HighlightMessages m_messages = null!;
    private uint m_priority;
    private int m_group;

    public void Init(AchievementRow row, HighlightMessages queue)
    {
        m_messages = queue;
        m_sprite.Sprite = SceneAssets.GetOrDefault<Sprite>(row.Icon);
        m_text.TextID = row.Name;
        (m_priority, m_group) = (row.Priority, (int)row.Group);
    }

    protected override void OnEnable()
    {
        // Medals of priority 0 to 5 have a sound of their own: priority 3 posts
        // "ui/achievement/inbattle_medal3", while priority 6 stays silent. Records share one
        // sound, whatever their priority.
        if (m_group == Medal && m_priority <= LastVoicedPriority)
            AudioPlayerWrapper.PostEvent(string.Format(System.Globalization.CultureInfo.InvariantCulture, HighlightAudioEventName, m_priority));
        else if (m_group == Record)
            AudioPlayerWrapper.PostEvent(RecordAudioEventName);
    }

    public void ShowNext() => m_messages.ShowNext(this);

    public void Remove() => m_messages.Remove(this);
}
