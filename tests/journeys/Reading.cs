using Zorth.Client.Accounts;
using Zorth.Client.Meta.Leagues;
using Zorth.Client.Meta.Tutorials;
using Zorth.Client.Social.Chats;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Journeys;

/// <summary>What the harbour and all screens behind its doors say and offer at one moment.</summary>
internal sealed class Reading
{
    /// <summary>Seconds by which a countdown may differ.</summary>
    private const double Slack = 30;

    /// <summary>Seconds in which numbers have counted up.</summary>
    private const double Counting = 4;

    private static readonly (string Name, Action Open)[] s_screens =
    [
        .. "calendar achievements offers chests buy-ship buy-paint buy-item supplies pearls dive paints journey log season battle-menu".Split(' ').Select(Door),
        .. "guild guild-quests guild-boosts raffle guild-rivalry post options".Split(' ').Select(Door),
        ("quests", () => Doors.Open("quests", false)),
        // These open where they were left.
        ("shop", () => Open("shop", "Hub/Views/Shop/Pages/Market")),
        ("shipyard", () => Open("shipyard", null, "Hub/Views/Shipyard/Paints")),
        ("leaderboards", () => Open("leaderboards", SeasonController.OwnTier == null ? null : "Hub/Layers/Dialogs/LeaderboardsDialog/Boards/League")),
        ("crew", () => Scenes.FindAll<Button>(true).Single(button => button.Object.Name == "CrewButton").Click()),
    ];

    /// <summary>
    /// The market's goods fall by chance. The board of quests opens by itself at an arrival. Who has never looked into a room finds no news there.
    /// The others fight meanwhile, and call. What can be bought where something was to be claimed waits for three seconds.
    /// </summary>
    private static readonly string[] s_meantSo =
    [
        "Market/Goods/", "/Quest/New/", "/Quests/New/", "Quests/Body/New/", "Rail/Premium/Count/", "Out/List/", "Boards/League/List/",
        "Facts/Row/Infamy/", "Member/Points", "Facts/Members", "Facts/Count", "Boosts/Object(Clone)/Buy", "/FleetInvitation/",
    ];

    /// <summary>They go when one looks.</summary>
    private static readonly string[] s_news = ["/Count/", "/New/", "/ShopButton/Free/"];

    private readonly bool m_isWhole;
    private readonly Dictionary<string, List<(string Text, double? Ends)>> m_lines = [];

    /// <param name="isWhole">Else the harbour alone is read, and nothing opened.</param>
    public Reading(Journey journey, bool isWhole)
    {
        m_isWhole = isWhole;
        Leave(journey);
        journey.Loop.Run(Counting);
        Read("harbour", journey.Loop.Time.GetUtcNow());
        foreach (var (name, open) in isWhole ? s_screens : [])
        {
            Leave(journey);
            open();
            journey.Loop.Run(1);
            Read(name, journey.Loop.Time.GetUtcNow());
        }
        Leave(journey);
    }

    private static (string, Action) Door(string name) => (name, () => Doors.Open(name));

    private static void Open(string door, string? page, string? closed = null)
    {
        Doors.Open(door);
        if (page != null)
            Tutorial.FindTransform(page)!.Active = true;
        if (closed != null)
            Tutorial.FindTransform(closed)?.Active = false;
    }

    /// <summary>Whatever is open, back to the bare harbour.</summary>
    public static void Leave(Journey journey)
    {
        for (var i = 0; i < 9 && (i == 0 || DialogManager.Instance!.IsShowingDialog()); i++)
        {
            Journey.CloseDialogs();
            if (ChatUI.Instance is { SelectedTab: not null } chat)
                chat.CloseClicked();
            HubView.ActiveView?.Object.Active = false;
            journey.Loop.Run(0.4);
        }
    }

    private void Read(string screen, DateTimeOffset now)
    {
        void Note(SceneObject o, string text, double? ends = null)
        {
            // What lies around is read once, and what passes by never.
            if (!IsSeen(o) || o.GetInParents<NotificationPopup>() != null || screen != "harbour" && o.Path.StartsWith("Hub/Harbour/", StringComparison.Ordinal))
                return;
            var place = $"{screen}: {o.Path}";
            if (s_meantSo.Any(place.Contains) || m_isWhole && s_news.Any(place.Contains))
                return;
            if (!m_lines.TryGetValue(place, out var lines))
                m_lines[place] = lines = [];
            lines.Add((text, ends));
        }
        foreach (var label in Scenes.FindAll<Label>().Where(label => label.IsOn && !string.IsNullOrWhiteSpace(label.Text)))
        {
            if (label.Get<CountdownTimer>() is { } timer)
                Note(label.Object, "", now.ToUnixTimeSeconds() + timer.TimeRemaining());
            else
                Note(label.Object, label.Text);
        }
        foreach (var control in Scenes.FindAll<Control>().Where(control => control.IsOn))
            Note(control.Object, control.Works ? "a button" : "a dim button");
    }

    private static bool IsSeen(SceneObject o)
    {
        for (var node = o; node != null; node = node.Parent)
        {
            if (node.Get<ControlGroup>() is { Enabled: true, Opacity: < 0.1f })
                return false;
        }
        return o.Transform is RectTransform;
    }

    /// <summary>Each place at which the two say different things. In which order the entries of a list stand is all the same.</summary>
    public IEnumerable<string> Compare(Reading other)
    {
        foreach (var place in m_lines.Keys.Union(other.m_lines.Keys).Order(StringComparer.Ordinal))
        {
            var (here, there) = (Sort(m_lines, place), Sort(other.m_lines, place));
            if (here.Count != there.Count || here.Zip(there).Any(pair => pair.First.Text != pair.Second.Text || Math.Abs((pair.First.Ends ?? 0) - (pair.Second.Ends ?? 0)) > Slack))
                yield return $"{place}: {Say(here)}, and who comes anew sees {Say(there)}";
        }
    }

    private static List<(string Text, double? Ends)> Sort(Dictionary<string, List<(string Text, double? Ends)>> lines, string place) =>
        [.. lines.GetValueOrDefault(place, []).OrderBy(line => line.Text, StringComparer.Ordinal).ThenBy(line => line.Ends)];

    private static string Say(List<(string Text, double? Ends)> lines) => lines.Count == 0 ? "nothing"
        : string.Join(" | ", lines.Select(line => line.Ends is { } ends ? $"until {DateTimeOffset.FromUnixTimeSeconds((long)ends):MM-dd HH:mm:ss}" : line.Text));
}
