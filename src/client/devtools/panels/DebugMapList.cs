/*
 * Builds one button for each destination whenever the panel is enabled, first the maps and then
 * the scripted battles. Both kinds go through Add, which differs only in the label and in the
 * message that the travel action sends to the server.
 */
using Zorth.Client.Audio;
using Zorth.Client.Battle.Tutorials;
using Zorth.Client.Net;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Zorth.Scenario;

namespace Zorth.Client.DevTools;

/// <summary>Lists all maps and scripted battles of the server; a click travels there.</summary>
public sealed class DebugMapList : Behaviour
{
    [Bound] private DebugButton m_buttonPrefab = null!;

    protected override void OnEnable()
    {
        Object.DestroyChildren();
        // Rows of type SCENARIO are left out here; the scripted battles come from
        // ScenarioController below.
        foreach (var map in StaticData.Maps.Where(row => row.Type != Data.MapType.Type.SCENARIO))
            Add(map.FileName, () => $"{map.FileName}: {Localization.Instance.Get(map.Name)}", () =>
            {
                BeatPlayer.MapSelected(map.FileName);
                RealtimeConnection.Send(new MapTravel { map_id = map.ID });
            });
        foreach (var scenario in ScenarioController.Scenarios.Values)
            Add(scenario.name, () => $"{scenario.name} (script)", () => RealtimeConnection.Send(new ScenarioTravel { scenario_id = scenario.id }));
    }

    /// <summary>
    /// The label is passed as a function, so the localized name is looked up when the button asks
    /// for it.
    /// </summary>
    private void Add(string name, Func<string> text, Action travel)
    {
        var button = m_buttonPrefab.Object.Copy(Object, name);
        button.Active = true;
        button.Require<DebugButton>().Prepare(text, _ =>
        {
            // The list is closed before the travel request goes out; without a DebugFeatures
            // instance the journey still starts.
            DebugFeatures.Instance?.CloseMaps();
            travel();
            AudioPlayerWrapper.PostEvent("music/mapselected");
            return true;
        }, true);
    }
}
