/*
 * Runs the client against a Phone, whose Told list records what the phone's services were told, or
 * in the Chinese market, and checks what goes out and what stays in. The configuration, the log
 * event and the market are static, so the constructor and Dispose frame each test and put them
 * back. m_lines collects log text, and in one test also events, settings and the account file, to
 * be searched for secrets at the end. Where there is a Phone, it is created before the Journey and
 * so outlives it.
 */
using Orvex;
using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Battle.Tutorials;
using Zorth.Client.Meta.Hub;
using Zorth.Client.Meta.Options;
using Zorth.Client.Social.Friendships;
using Zorth.Client.Social.Profiles;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Login;
using Zorth.Practice;
using Zorth.Proto;
using Zorth.Rules.Tables;
using Zorth.StandIns;

namespace Zorth.Journeys;

/// <summary>The game where it has what a phone or another market brings, and what must stay a secret there.</summary>
public sealed class PhoneJourneys : IDisposable
{
    /// <summary>
    /// Field initialisers run before the constructor's body, so this still gets the response that
    /// the constructor then replaces.
    /// </summary>
    private readonly string m_answer = AppConfiguration.Response;
    private readonly List<string> m_lines = [];

    public PhoneJourneys()
    {
        AppConfiguration.Response = """{"EnablePSA":false,"UseHelpshift":true,"DaysOfWeek":""}""";
        Log.Written += Hear;
    }

    public void Dispose()
    {
        Log.Written -= Hear;
        AppConfiguration.Response = m_answer;
        Market.IsChina = false;
    }

    /// <summary>
    /// Ignores the level: a secret counts as told at any of them.
    /// </summary>
    private void Hear(LogLevel level, string text) => m_lines.Add(text);

    /// <summary>The games service shows in per cent what the game counts: first towards the next tier, then that it is reached.</summary>
    [Fact]
    public void AchievementsAreShownInTheGamesService()
    {
        using var phone = new Phone();
        using var journey = new Journey(frameSeconds: 1 / 15f) { IsClientDeceived = true };
        journey.ReachHarbour();
        // The rows are the tiers of one achievement. The messages below name it by the ID of the
        // first row, while the games service has an ID of its own for each tier.
        var tiers = StaticData.Achievements.Where(row => row.IDText == "SINKER").ToArray();
        var session = journey.Server.Realtime.Sessions.Single();
        // Counts the reports before it sends, so that the wait ends with a new one and not with
        // one already there.
        string Tell(object message)
        {
            var before = phone.Told.Count;
            session.Send(message);
            journey.Until(() => phone.Told.Count > before, "The report");
            return phone.Told[^1];
        }
        Assert.Equal($"{tiers[0].GooglePlayID} 50", Tell(new AchievementProgress { achievement_id = tiers[0].ID, progress = tiers[0].Requirement / 2 }));
        Assert.Equal($"{tiers[0].GooglePlayID} 100", Tell(new AchievementUnlocked { id = tiers[0].ID, tier = 1 }));
        // Progress is the whole count, not what came after the first tier: half of the second
        // requirement is 50 per cent of the second tier.
        Assert.Equal($"{tiers[1].GooglePlayID} 50", Tell(new AchievementProgress { achievement_id = tiers[0].ID, progress = tiers[1].Requirement / 2 }));

        SocialController.Logout();
        // From here on signing in fails. It still has to call back once, and it must store false,
        // since a missing key would read as true here and the next start would ask again.
        phone.PlaysThere = false;
        var answers = 0;
        SocialController.Authenticate(() => answers++);
        Assert.Equal((1, false, false), (answers, SocialController.IsAuthenticated(), ZorthPrefs.GetBool(SocialGameServiceAndroidImpl.KeyShouldAuthOnStart, true)));
    }

    /// <summary>As far as a captain may have it, and not after signing out.</summary>
    [Fact]
    public void ANewcomerIsOfferedTheNameOfTheGamesService()
    {
        using var phone = new Phone();
        using var journey = new Journey(frameSeconds: 1 / 15f, isTaught: true);
        // Opens the name dialog itself once the first battle stands, reads the proposal and closes
        // everything, so that it can be called again in the next session.
        string Proposed()
        {
            journey.Until(() => CombatTutorialFlow.Instance != null && InstanceController.Instance is { ShowMapReceived: true } && !LoadingScreen.Instance.IsAlive(), "The first battle");
            var dialog = InputNameDialog.Create(true);
            dialog.Show();
            journey.Loop.Step(2);
            var name = dialog.Object.Find("Input")!.Require<InputField>().Text;
            DialogManager.Instance!.PopAllDialogs();
            return name;
        }
        // The expected name is 16 characters long, with the space at which it was cut.
        Assert.Equal("AnnaTeal of the ", Proposed());
        // A new session finds the player signed in.
        AppController.Instance!.Reboot();
        // Waits until the old session is no longer DONE. Otherwise Proposed could find the battle
        // from before the restart and ask that one.
        journey.Until(() => Bootstrap.Instance?.Status != Bootstrap.State.DONE, "The new start");
        Assert.Equal("AnnaTeal of the ", Proposed());
        SocialController.Logout();
        Assert.Equal(PlayerName.SuggestedName, Proposed());
    }

    /// <summary>It may do with the player's data what they have agreed to, and no more until they have answered.</summary>
    [Fact]
    public void TheSocialNetworkHearsWhatThePlayerHasAgreedTo()
    {
        const string limited = "data [LDU] 0 0", free = "data [] 0 0", events = "automatic events True";
        using var phone = new Phone();
        // The games service hears of achievements meanwhile.
        IEnumerable<string> Heard() => phone.Told.Where(line => line.StartsWith("data") || line == events);
        using var journey = new Journey(frameSeconds: 1 / 15f);
        journey.Server.Account.Get<ProfileState>().IsNamed = true;
        Preferences.Set("orvex.terms", TosDialog.Version);
        var required = Consents.ListRequired;
        // Asks for two consents in version "2", whatever the real rules would require. The version
        // matters for the stored answers below.
        Consents.ListRequired = _ => [.. new[] { Consents.PersonalisedAds, Consents.SocialNetwork }.Select(id =>
            new Consents.Consent(id, "2", Consents.Answer.NotAnswered, [new Consents.Section("button-accept", "Yes", "en", "")]))];
        try
        {
            journey.ReachHarbour();
            journey.Until(() => phone.Told.Contains(events), "The harbour's questions");
            // Before there is an answer, the limited setting must come first and the automatic
            // events after it.
            Assert.Equal([limited, events], Heard());
            journey.Until(() => DialogManager.Instance?.TopMostDialog is GDPRConsentDialog, "The question");
            DialogManager.Instance!.TopMostDialog!.Object.Find("Accept")!.Require<Button>().Click();
            journey.Until(() => phone.Told.Contains(free), "The answer");

            // Stored answers are a version and a word. "2|Yes" frees the data and "2|No" limits
            // it. "1|Yes" belongs to an older version, so nothing is said about the data and only
            // the events line is expected.
            foreach (var (answer, told) in new[] { ("2|Yes", free), ("2|No", limited), ("1|Yes", null) })
            {
                phone.Told.Clear();
                Preferences.Set("orvex.consent." + Consents.SocialNetwork, answer);
                Scenes.FindOne<HubAgreements>()!.ShowGDPRDialog();
                // The events line comes last, so once it is there the setting before it has been
                // told too.
                journey.Until(() => phone.Told.Contains(events), "The next visit");
                Assert.Equal(told == null ? [events] : [told, events], Heard());
            }
        }
        finally
        {
            // The list is static and would otherwise change the questions in other tests, even
            // after a failed assertion.
            Consents.ListRequired = required;
        }
    }

    /// <summary>It reaches the server and is neither kept nor logged at either end.</summary>
    [Fact]
    public void WhoAPlayerReallyIsStaysWithTheServer()
    {
        string[] secrets = ["Wang Fang", "11010119900307997X", "+8613812345678"];
        var file = Path.Combine(Path.GetTempPath(), "real-names.json");
        Market.IsChina = true;
        // Puts the parameters of analytics events into the same list as the log, so that one
        // search covers both.
        void HearEvent(string name, IReadOnlyDictionary<string, string> parameters) => m_lines.Add(name + string.Join(' ', parameters.Values));
        Orvex.Analytics.Logged += HearEvent;
        SetName? heard = null;
        using (var journey = new Journey(file, frameSeconds: 1 / 15f))
        {
            journey.ReachHarbour();
            journey.Until(() => DialogManager.Instance?.TopMostDialog is InputNameDialog, "The question for a name");
            // Listens on the server's side before the form is sent, to prove that the secrets do
            // arrive there.
            journey.Server.Realtime.Sessions.Single().On<SetName>(message => heard = message);
            var dialog = DialogManager.Instance!.TopMostDialog!.Object;
            dialog.Find("Input")!.Require<InputField>().Text = "Robin";
            // The button can be pressed only after the name has been found free.
            journey.Until(() => dialog.Find("Ok")!.Require<ControlGroup>().Interactable, "A free name");
            dialog.Find("Ok")!.Require<Button>().Click();
            foreach (var (field, text) in new[] { "Name", "Identity", "Phone" }.Zip(secrets))
                dialog.Find("RealName/" + field)!.Require<InputField>().Text = text;
            dialog.Find("RealName/Submit")!.Require<Button>().Click();
            journey.Until(() => PlayerName.Name == "Robin" && DialogManager.Instance.TopMostDialog is not InputNameDialog, "The name");
            Assert.Equal(string.Join(" ", secrets), $"{heard!.real_name} {heard.identity_card_number} {heard.mobile_phone_number}");
            // Read before the journey ends, because each journey has settings of its own.
            m_lines.AddRange(Preferences.Keys.Select(key => Preferences.GetString(key)));
        }
        Orvex.Analytics.Logged -= HearEvent;
        m_lines.Add(File.ReadAllText(file));
        // Shows that the file really holds this account; an empty file would pass the search below
        // without proving anything.
        Assert.Contains("Robin", m_lines[^1]);
        Assert.DoesNotContain(m_lines, line => secrets.Any(line.Contains));
    }

    [Fact]
    public void TheAccountIsLinkedWhereverThePlayerSignsIn()
    {
        using var phone = new Phone();
        using var journey = new Journey(frameSeconds: 1 / 15f);
        journey.Server.Account.Get<ProfileState>().IsNamed = true;
        Login.Login? request = null;
        // Keeps the latest request and answers null, with which the login still goes through.
        // After the restart the same variable therefore holds the second request.
        journey.Server.Login.Override = asked =>
        {
            request = asked;
            return null;
        };
        journey.ReachHarbour();
        Assert.Equal("android.permission.POST_NOTIFICATIONS", phone.Asked);
        Assert.Single(request!.identifiers);
        // Absent, or in bytes and hertz.
        Assert.True(!request.vramSpecified || request.vram >= 1 << 24, $"{request.vram}");
        Assert.True(!request.cpu_speedSpecified || request.cpu_speed is > 100_000_000 and < 20_000_000_000, $"{request.cpu_speed}");

        // The games service asks by itself, the others are in the settings.
        journey.Until(() => ZorthPrefs.HasKey("GOOGLE_PLAY_GAMES_TOKEN"), "The link to the games service");
        // The Support button is pressed further down and needs this to be there.
        journey.Until(() => Bootstrap.Instance!.Support != null, "Customer support");
        OptionsDialog.Create().ShowAlone();
        var page = Scenes.FindOne<OptionsDialog>()!.Object.Find("Pages/Account")!;
        page.Active = true;
        var rows = page.Find("Viewport/Content")!;
        journey.Loop.Step(2);
        rows.Find("Facebook/SignIn")!.Require<Button>().Click();
        rows.Find("Apple/SignIn")!.Require<Button>().Click();
        journey.Until(() => rows.Find("Facebook/Linked")!.Active && rows.Find("Apple/SignOut")!.Active, "The links to the other two");
        rows.Find("Support")!.Require<Button>().Click();
        Assert.Contains($"\"gullwake_user_id\":\"{journey.Server.Realtime.Sessions.Single().Account.Get<ProfileState>().UserId}\"", phone.Told[^1]);

        AppController.Instance!.Reboot();
        journey.Loop.Step(5);
        journey.ReachHarbour();
        // The second login must bring the installation first and then the three links, in the
        // order in which they were made.
        Assert.Equal("ZORTH_INSTALL_ID GOOGLE_PLAY FACE_BOOK SIGN_IN_WITH_APPLE", string.Join(' ', request.identifiers.Select(identifier => identifier.type)));
        foreach (var linked in request.identifiers.Skip(1))
        {
            // The tokens come from the practice server. They may travel in the login but may not
            // turn up in a setting or the log, nor may the phone's own secret be logged.
            Assert.StartsWith("practice/", linked.token);
            Assert.DoesNotContain(Preferences.Keys, key => Preferences.GetString(key).Contains(linked.token!));
            Assert.DoesNotContain(m_lines, line => line.Contains(linked.token!) || line.Contains(Phone.Secret));
        }
    }
}
