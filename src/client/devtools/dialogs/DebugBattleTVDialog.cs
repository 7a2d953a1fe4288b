using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Proto;
using Preference = Zorth.Data.ObserveSearchParameters.Preference;

namespace Zorth.Client.DevTools;

/// <summary>Lets a developer watch running battles: of captains with high or low infamy, or of a certain one. When a battle ends, the next one follows.</summary>
public sealed class DebugBattleTVDialog : Dialog
{
    private static readonly Preference[] s_preferences = [Preference.HIGH_INFAMY, Preference.LOW_INFAMY];

    [Bound] private DropDown m_preference = null!;
    [Bound] private InputField m_timeElapsed = null!;
    [Bound] private InputField m_minInfamy = null!;
    [Bound] private InputField m_maxInfamy = null!;
    [Bound] private InputField m_userID = null!;

    public static DebugBattleTVDialog Create() => GetInstance<DebugBattleTVDialog>(DialogAssets.Require(nameof(DebugBattleTVDialog)));

    protected override void OnStart()
    {
        m_preference.ClearOptions();
        m_preference.Add("The best captains");
        m_preference.Add("The last ones");
    }

    /// <summary>Clears the field for a certain captain when a kind of captains is chosen.</summary>
    public void SelectPreset(int value) => m_userID.Text = "";

    private static uint? Number(InputField field) => uint.TryParse(field.Text, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : null;

    public void StartBattle()
    {
        var wish = new ObserveSearchParameters { map_type = MapType.Type.ARENA, preference = s_preferences[m_preference.Value] };
        if (Number(m_timeElapsed) is { } seconds)
            wish.time_elapsed = seconds;
        if (Number(m_minInfamy) is { } least)
            wish.min_infamy = least;
        if (Number(m_maxInfamy) is { } most)
            wish.max_infamy = most;
        if (Number(m_userID) is { } captain)
            wish.user_id = captain;
        Observing.Current.Watch(new ObserveMatch { @params = wish });
        Pop();
    }
}
