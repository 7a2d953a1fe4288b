/*
 * Plays the start of the game, from the first scene to the harbour, against the server that a
 * Journey holds, and puts one trouble after another in its way. Most tests bend the login
 * service's replies through Login.Override or tamper with the server, wait with Until for a
 * certain state or screen, then take the trouble away and demand that ReachHarbour succeeds again.
 * Shown turns the loading screen's dialog into one line of text ids, so that a screen can be
 * compared as a string. Preferences, server addresses, keys and tables are static and outlive a
 * journey, so tests that change them also have to mind what they leave behind.
 */
using Zorth.Client.Links;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Login;
using Zorth.Practice;
using Zorth.Rules.Tables;
using Code = Zorth.Login.LoginResponse.Code;
using State = Zorth.Client.Startup.Bootstrap.State;

namespace Zorth.Journeys;

/// <summary>The road from the first scene to the harbour, and what may happen on it.</summary>
public sealed class StartTests
{
    /// <summary>
    /// Seconds in a frame for tests that needn't look at single frames. At fifteen frames a second
    /// a wait of 60 seconds costs 900 frames.
    /// </summary>
    private const float Step = 1 / 15f;

    [Theory]
    [InlineData("")]
    [InlineData("loss=0.2,delay=0.3,reordering=0.05,doubling=0.05,seed=7")]
    public void FromTheFirstSceneToTheHarbour(string network)
    {
        // Attribute arguments must be constants, so the network conditions travel as text and are
        // parsed here. The first case hands over null instead of parsed conditions.
        using var journey = new Journey(network: network == "" ? null : NetworkConditions.Parse(network));
        journey.ReachHarbour();
        Assert.Equal("harbour", Scenes.ActiveName);
        Assert.Empty(journey.Errors);
    }

    /// <summary>The ids of the texts that the loading screen's dialog shows, or nothing.</summary>
    private static string Shown()
    {
        // No loading screen and no dialog on it both give the empty text, so waiting for "" means
        // waiting until no error is told.
        if (!LoadingScreen.Instance.IsAlive() || LoadingScreen.Instance.Object.GetInChildren<LoadingErrorDialog>() is not { } dialog)
            return "";
        // The ids come in the order in which the children are found, so the expected strings in
        // the tests depend on the dialog's layout. " +time" is added only where a countdown
        // exists, as in "MT_SUSPENDED SPLASH_ERROR_SUSPENDED MB_RESTART +time".
        return string.Join(' ', dialog.Object.GetAllInChildren<TextLocalizer>().Select(t => t.TextID).Where(id => !string.IsNullOrEmpty(id)))
            + (dialog.Object.GetInChildren<CountdownTimer>() == null ? "" : " +time");
    }

    [Fact]
    public void EachReplyOfTheLoginServiceHasItsScreen()
    {
        using var journey = new Journey(frameSeconds: Step);
        journey.ReachHarbour();
        // Five hours ahead by the journey's own clock, not the machine's. One suspended reply
        // carries it and must show a countdown, the other doesn't and must show none.
        var end = journey.Loop.Time.GetUtcNow().AddHours(5).ToFileTime();
        foreach (var (reply, state, shown) in new (LoginResponse, State, string)[]
        {
            (new() { code = Code.TRY_AGAIN_LATER }, State.ERROR, "MT_ERROR SPLASH_ERROR_CONNECTION MB_RESTART"),
            (new() { code = Code.INVALID_REQUEST }, State.ERROR, "MT_ERROR SPLASH_ERROR_CONNECTION MB_RESTART"),
            (new() { code = Code.OK }, State.ERROR, "MT_ERROR SPLASH_ERROR_CONNECTION MB_RESTART"),
            (new() { code = Code.SERVER_MAINTENANCE }, State.ERROR_MAINTENANCE, "MT_ERROR SPLASH_ERROR_MAINTENANCE MB_RESTART"),
            (new() { code = Code.CLIENT_TOO_OLD }, State.ERROR_TOO_OLD, "MT_UPDATE SPLASH_ERROR_TOO_OLD MB_RESTART"),
            (new() { code = Code.BANNED, message = "BAN_REASON_1", ban_end = end }, State.ERROR_BANNED, "MT_BANNED SPLASH_ERROR_BANNED BAN_REASON_1 MB_RESTART"),
            (new() { code = Code.SUSPENDED, ban_end = end }, State.ERROR_SUSPENDED, "MT_SUSPENDED SPLASH_ERROR_SUSPENDED MB_RESTART +time"),
            (new() { code = Code.SUSPENDED }, State.ERROR_SUSPENDED, "MT_SUSPENDED SPLASH_ERROR_SUSPENDED MB_RESTART"),
            (new() { code = Code.REQUEST_ONGOING }, State.LOGGING_GAME, ""),
            (new() { code = Code.INVALID_GOOGLE_PLAY_TOKEN }, State.LOGGING_GAME, ""),
            (new() { code = Code.REDIRECT, redirect_url = "http://example.com" }, State.LOGGING_GAME, ""),
        })
        {
            // Counts the requests of this row alone. The first three rows expect the same state
            // and text, so without the count the screen left by the row before would satisfy the
            // wait at once.
            var asked = 0;
            reply.server_version = "";
            // The count is raised before it is compared, so the condition holds from the first
            // request on and each request gets this row's reply.
            journey.Server.Login.Override = _ => ++asked > 0 ? reply : null;
            AppController.Instance!.Reboot();
            journey.Until(() => asked > 0 && LoadingScreen.Instance.IsAlive() && Bootstrap.Instance?.Status == state && Shown() == shown, $"{reply.code} with \"{shown}\"");
        }

        // Where the service only asks for patience, the game goes on by itself.
        journey.Server.Login.Override = null;
        journey.ReachHarbour();
    }

    /// <summary>"Closed for maintenance" stands until the service opens, and the link with which the game was started is kept so long.</summary>
    [Fact]
    public void AClosedServiceKeepsItsWordAndTheLinkToABattle()
    {
        using var journey = new Journey(frameSeconds: Step);
        journey.Server.Login.Override = _ => new LoginResponse { code = Code.SERVER_MAINTENANCE, server_version = "" };
        // The link is set while the service is closed, so it has to outlast the whole wait before
        // anything can be done with it.
        LaunchURL.URL = ReplayLink.Make("BCDFGHJK", "LMNPQRST");
        journey.Until(() => Shown().Contains("SPLASH_ERROR_MAINTENANCE"), "The word");
        // A minute with the service still closed: the word must neither vanish nor turn into
        // another error.
        journey.Loop.Run(60);
        Assert.Contains("SPLASH_ERROR_MAINTENANCE", Shown());
        journey.Server.Login.Override = null;
        journey.ReachHarbour();
        journey.Until(() => DialogManager.Instance!.TopMostDialog is ConfirmationDialog, "The word that nobody has this battle");
        // The text about the failed replay can only come from the link, which proves that it
        // outlived the wait. The null below shows that it is used up and won't be followed again
        // at another start.
        Assert.Contains(DialogManager.Instance!.TopMostDialog!.Object.GetAllInChildren<TextLocalizer>(), text => text.TextID == "MI_REPLAY_FAILED");
        Assert.Null(LaunchURL.URL);
    }

    /// <summary>Whoever is let in with an old version plays, and hears of the new one in the harbour.</summary>
    [Fact]
    public void ANewVersionIsOfferedInTheHarbour()
    {
        using var journey = new Journey(frameSeconds: Step);
        journey.Server.Login.Override = request =>
        {
            // The service's own answer is taken and only a plain OK is changed. Other codes, such
            // as one that lists missing files, pass through untouched, so the start runs its usual
            // course until the player is let in.
            var answer = journey.Server.Login.Answer(request);
            answer.code = answer.code == Code.OK ? Code.OK_NEW_VERSION_AVAILABLE : answer.code;
            return answer;
        };
        journey.ReachHarbour();
        journey.Until(() => Scenes.FindAll<TextLocalizer>(true).Exists(text => text.TextID == "MI_NEW_VERSION_AVAILABLE"), "The offer");
    }

    /// <summary>The map may become ready in any frame around the one in which the logo gives way.</summary>
    [Fact]
    public void NoMapIsLostWhenTheLogoGivesWay()
    {
        using var journey = new Journey(frameSeconds: 0.002f);
        // Three rounds let loading go on 0, 1 and 2 frames after the click that ends the logo.
        for (var frames = 0; frames < 3; frames++)
        {
            // The tables are read in real time, which on a busy machine may take longer than the logo does.
            journey.Loop.FrameSeconds = 0.0002f;
            // Frames are ten times shorter during this wait, so the logo lasts ten times as many
            // of them while the tables are read.
            journey.Until(() => Scenes.FindOne<Splashes>() != null && AppController.Instance is { AllowLoading: true }, "The tables, while the logo plays");
            journey.Loop.FrameSeconds = 0.002f;
            journey.Loop.Step(20);
            // Loading is held back before the logo is clicked away, so that the test, and not the
            // speed of the machine, decides in which frame it may go on.
            AppController.Instance!.AllowLoading = false;
            Scenes.FindOne<Splashes>()!.OnClick();
            journey.Loop.Step(frames);
            AppController.Instance!.AllowLoading = true;
            // Either scene ends the wait. A lost connection is thus noticed at once, and the check
            // below tells which of the two it was.
            journey.Until(() => Scenes.ActiveName is "harbour" or "Disconnected", $"The map that was ready {frames} frames later");
            Assert.Equal("harbour", Scenes.ActiveName);
            AppController.Instance.Reboot();
            journey.Loop.Step(3);
        }
    }

    /// <summary>The game starts over by itself after some seconds, but the notice waits to be read.</summary>
    [Fact]
    public void TheNoticeOnBlockedDatagramsStaysUntilItIsAnswered()
    {
        using var journey = new Journey(frameSeconds: Step);
        // A filter that answers false for each datagram lets none of them through, while the login
        // service can still be reached.
        journey.Server.MemoryNetwork.Filter = (_, _) => false;
        journey.Until(() => Scenes.FindOne<AlertBox>() != null, "The notice", 120);
        journey.Server.MemoryNetwork.Filter = null;
        journey.ReachHarbour(120);
        // The harbour is reached with the notice still open. Single also fails if the restarts on
        // the way have put up a second one.
        Scenes.FindAll<AlertBox>().Single().NeutralClicked();
        journey.Loop.Step(2);
        Assert.Null(Scenes.FindOne<AlertBox>());
    }

    /// <summary>Whoever lists a file that we refuse will miss it for ever.</summary>
    [Fact]
    public void ARefusedDataFileEndsInAWordNotInAStorm()
    {
        using var journey = new Journey(frameSeconds: Step);
        var reply = new LoginResponse { code = Code.ASSETS_MISSING, server_version = "" };
        // Name and hash both climb out of their folder with "..", so the client refuses the file,
        // and each new login reply lists it as missing again.
        reply.asset_info.Add(new Asset { name = "../quests", hash = "../../quests", url = journey.Server.Address });
        var asked = 0;
        journey.Server.Login.Override = _ => ++asked > 0 ? reply : null;
        journey.Until(() => Shown() == "MT_ERROR SPLASH_ERROR_CONNECTION MB_RESTART", "The word");
        // Time goes on after the word has appeared, so that the attempts which follow it are
        // counted too.
        journey.Loop.Run(36);
        // The lower bound shows that the client does try again, the upper that it waits between
        // attempts. At fifteen frames a second these 36 seconds are 540 frames, and asking in each
        // would go far beyond twelve.
        Assert.InRange(asked, 3, 12);
        journey.Server.Login.Override = null;
        journey.ReachHarbour();
    }

    [Fact]
    public void ARedirectHoldsUntilTheNextStart()
    {
        using var journey = new Journey(frameSeconds: Step);
        var home = ServerEnvironment.ServerURL;
        // The new address is a path below the old one where no login service answers, so the
        // client ends in ERROR there.
        journey.Server.Login.Override = _ => new LoginResponse { code = Code.REDIRECT, server_version = "", redirect_url = home + "/elsewhere" };
        journey.Until(() => Bootstrap.Instance?.Status == State.ERROR, "An address without a login service");
        Assert.Equal(home + "/elsewhere", ServerEnvironment.ServerURL);
        journey.Server.Login.Override = null;
        AppController.Instance!.Reboot();
        journey.ReachHarbour();
        // The redirect changed a static address. Reaching the harbour isn't enough, the address
        // from before must be in use again.
        Assert.Equal(home, ServerEnvironment.ServerURL);
    }

    [Fact]
    public void WrongKeysEndInAWordNotInSilence()
    {
        using var journey = new Journey(frameSeconds: Step);
        // The length stays right and only the content is wrong, so the exchange itself has to fail
        // and not a check of the key's size.
        ServerEnvironment.LoginClientKey = new byte[ServerEnvironment.LoginClientKey.Length];
        journey.Until(() => Shown().StartsWith("MT_ERROR", StringComparison.Ordinal), "The word");
        // The key is static and would spoil later journeys as well, so the server's own settings
        // are put back before the harbour is tried.
        ServerEnvironment.Use(journey.Server.Settings);
        journey.ReachHarbour();
    }

    [Fact]
    public void ThePlayerChoosesAmongSeveralAccounts()
    {
        using var journey = new Journey(frameSeconds: Step);
        string? chosen = null;
        journey.Server.Login.Override = request =>
        {
            // Keeps what the latest request said. The Specified flag tells a request that names no
            // account from one that names an empty one, and the former gives null.
            chosen = request.selected_accountSpecified ? request.selected_account : null;
            // Null leaves the answer to the service itself, so the start goes on as usual once the
            // second account is chosen.
            if (chosen == "b")
                return null;
            var reply = new LoginResponse { code = Code.MULTIPLE_ACCOUNTS, server_version = "" };
            reply.accounts.Add(new Login.Account { account_id = "a", display_name = "Anna", level = 7 });
            // This account has no display name, and its button must say "Guest" instead.
            reply.accounts.Add(new Login.Account { account_id = "b", display_name = "", level = 3 });
            return reply;
        };
        journey.Until(() => Scenes.FindOne<AccountSelectionList>() is { } list && list.Object.GetAllInChildren<AccountSelectionButton>().Count == 2, "The accounts");
        // Nobody chooses for four seconds, and the list must still be there afterwards.
        journey.Loop.Run(4);
        // The buttons stand in the order of the reply, so index 1 is account "b", whose labels are
        // the name and then the level.
        var guest = Scenes.FindOne<AccountSelectionList>()!.Object.GetAllInChildren<AccountSelectionButton>()[1];
        Assert.Equal(["Guest", "3"], guest.Object.GetAllInChildren<Label>().Select(l => l.Text));
        guest.Require<Button>().Clicked.Invoke();
        journey.ReachHarbour();
        Assert.Equal("b", chosen);
        Assert.Null(Scenes.FindOne<AccountSelectionList>());
    }

    /// <summary>A server may die at any moment; there is always a word about it, and a way back once it lives again.</summary>
    [Fact]
    public void TheServerIsLostAndComesBack()
    {
        using var journey = new Journey(frameSeconds: Step);
        // Arranges for the server to be lost in the very moment when the start enters the given
        // state.
        void LoseAt(State moment)
        {
            void Lose(State state)
            {
                if (state != moment)
                    return;
                // The listener leaves before the server goes, so it strikes once. Otherwise the
                // start that follows would pass the same state and lose the new server too.
                Bootstrap.StatusChanged.RemoveListener(Lose);
                journey.LoseServer();
            }
            Bootstrap.StatusChanged.AddListener(Lose);
        }

        // The four states lose the server during a start; null loses it while the player is in the
        // harbour. In the first round nothing has run yet, hence the question mark at the Reboot.
        foreach (var moment in (State?[])[State.LOGGING_GAME, State.CONNECTING_REALTIME, State.LOADING_ASSETS, State.DONE, null])
        {
            if (moment is { } state)
            {
                LoseAt(state);
                AppController.Instance?.Reboot();
            }
            else
            {
                journey.LoseServer();
            }
            // Which word appears depends on the moment: an error on the loading screen during the
            // start, or the dialog about a lost connection later. Either will do.
            journey.Until(() => DisconnectedDialog.Instance.IsAlive() || Shown() != "", $"A word about the server lost at {moment}", 90);
            journey.StartServer();
            journey.ReachHarbour(120);
            // Whatever has an end is told by frames: both name the same one.
            Assert.InRange((int)RealtimeConnection.Instance!.Frame.Id - (int)journey.Server.Realtime.Sessions.Single().Frame, -3, 3);
        }
    }

    [Fact]
    public void AMapThatNobodyKnowsEndsInAWordAndANewStart()
    {
        using var journey = new Journey(frameSeconds: Step);
        journey.ReachHarbour();
        // The message comes over the live connection, so the client meets the unknown map in the
        // middle of play and not during a start.
        journey.Server.Realtime.Sessions.Single().Send(new Proto.LoadMap { map_id = 9999 });
        journey.Until(() => DisconnectedDialog.Instance.IsAlive(), "The word");
        // A map that fails to load must not leave the deferring of messages switched on.
        Assert.False(RealtimeConnection.Instance!.DeferMessages);
        DisconnectedDialog.Instance!.Reconnect();
        journey.ReachHarbour();
    }

    /// <summary>The connection lives, but nothing comes of it.</summary>
    [Fact]
    public void AServerThatSendsNoMapIsNotWaitedForForEver()
    {
        using var journey = new Journey(frameSeconds: Step);
        journey.ReachHarbour();
        // The loading screen is raised though no map is on its way. Nothing will take it down, so
        // the client itself has to give up waiting.
        LoadingScreen.Show(false, null, false);
        journey.Until(() => DisconnectedDialog.Instance.IsAlive(), "The word", 60);
        journey.ReachHarbour();
    }

    [Fact]
    public void AServiceThatLeadsInCirclesEndsInAWord()
    {
        using var journey = new Journey(frameSeconds: Step);
        // The service points to its own address, so each request leads to the same redirect. Only
        // a limit in the client can end this.
        journey.Server.Login.Override = _ => new LoginResponse { code = Code.REDIRECT, redirect_url = journey.Server.Address, server_version = "" };
        journey.Until(() => Shown() == "MT_ERROR SPLASH_ERROR_CONNECTION MB_RESTART", "The word", 40);
        journey.Server.Login.Override = null;
        journey.ReachHarbour();
    }

    [Fact]
    public void BrokenTextsGiveWayToTheGamesOwn()
    {
        var folder = Directory.CreateTempSubdirectory("gullwake").FullName;
        var ours = UserFolder.Path;
        try
        {
            Preferences.Open(folder);
            CopyData(folder);
            // The quote is never closed, so the file can't be read as a table, though it is served
            // like any other.
            File.WriteAllText(Path.Combine(folder, "texts", "localization.csv"), "id,group,en\n\"broken");
            using var journey = new Journey(frameSeconds: Step);
            journey.StartServer(o => o with { ContentFolder = folder });
            journey.ReachHarbour();
            // The served file has no such id, so this text can only come from those that the game
            // brings with it.
            Assert.Equal("Guild", Localization.Instance.Get("MT_GUILD", "en"));
        }
        finally
        {
            // The journey is declared inside the try block and is disposed before this runs. The
            // preferences leave the temporary folder first, and only then is it deleted.
            Preferences.Open(ours);
            Preferences.Open(null);
            Directory.Delete(folder, true);
        }
    }

    [Theory]
    [InlineData("the server doesn't give it")]
    [InlineData("there is nothing in it")]
    public void ADataFileThatCannotBeHadOrReadOffersARestart(string why)
    {
        var folder = Directory.CreateTempSubdirectory("gullwake").FullName;
        var ours = UserFolder.Path;
        try
        {
            // The copies of earlier sessions would do instead.
            Preferences.Open(folder);
            CopyData(folder);
            var quests = Path.Combine(folder, "tables", "quests.csv");
            // The wording of the case decides how the file is spoilt. The added line break makes
            // it differ from the game's own copy, so it must be fetched and the refusal is felt;
            // the emptied file does arrive but has no content.
            var isMissing = why.EndsWith("give it", StringComparison.Ordinal);
            if (isMissing)
                File.AppendAllText(quests, "\n");
            else
                File.WriteAllText(quests, "");
            using var journey = new Journey(frameSeconds: Step);
            journey.StartServer(o => o with { ContentFolder = folder });
            // The handler is kept in a variable because the new one passes on to it whatever isn't
            // a GET. Reading the property inside the lambda would make it call itself without end.
            var answer = WebRequest.InProcess!;
            if (isMissing)
                WebRequest.InProcess = request => request.Method == HttpMethod.Get ? (404, []) : answer(request);
            journey.Until(() => Shown() == "MT_ERROR SPLASH_ERROR_CONNECTION MB_RESTART", "The word");
            // Sound content is served before Restart is pressed, so the same button that the
            // dialog offers must be enough to get on.
            journey.StartServer(o => o with { ContentFolder = Content.Root });
            LoadingScreen.Instance!.Object.GetInChildren<LoadingErrorDialog>()!.Restart();
            journey.ReachHarbour();
        }
        finally
        {
            Preferences.Open(ours);
            Preferences.Open(null);
            Directory.Delete(folder, true);
        }
    }

    /// <summary>What a server of its own content serves.</summary>
    private static void CopyData(string folder)
    {
        // Copies only the csv files that lie directly in the two folders. File.Copy doesn't
        // overwrite, so tests copy first and spoil or extend the files afterwards.
        foreach (var part in (string[])["tables", "texts"])
        {
            Directory.CreateDirectory(Path.Combine(folder, part));
            foreach (var file in Directory.EnumerateFiles(Path.Combine(Content.Root, part), "*.csv"))
                File.Copy(file, Path.Combine(folder, part, Path.GetFileName(file)));
        }
    }

    [Fact]
    public void DataThatChangesWhileItComesIsFetchedAgainAndLeadsAnOldVersionToTheStore()
    {
        var folder = Directory.CreateTempSubdirectory("gullwake").FullName;
        var errors = 0;
        void Count(State state) => errors += state == State.ERROR ? 1 : 0;
        try
        {
            CopyData(folder);
            File.AppendAllText(Path.Combine(folder, "tables", "config.csv"), "STORE_URL,,,https://gullwake.example/store,FALSE\n");
            using var journey = new Journey(frameSeconds: Step);
            journey.StartServer(o => o with { ContentFolder = folder });
            var asked = 0;
            journey.Server.Login.Override = request =>
            {
                var answer = journey.Server.Login.Answer(request);
                // Only the first answer conceals that the quests are missing too, as if they had
                // changed just after the list was made.
                if (++asked == 1)
                    answer.asset_info.RemoveAll(file => file.name == "quests");
                return answer;
            };
            Bootstrap.StatusChanged.AddListener(Count);
            journey.ReachHarbour();
            // The first login lists all but the quests, the second the quests, and the third lets
            // the player in. Fetching again is part of a normal start, so no ERROR may show in
            // between.
            Assert.Equal((0, 3), (errors, asked));

            // A program that was just started knows no table yet.
            StaticData.Config = new DataTable<ConfigRow>(null);
            journey.Server.Login.Override = _ => new LoginResponse { code = Code.CLIENT_TOO_OLD, server_version = "" };
            AppController.Instance!.Reboot();
            // MB_UPDATE stands where a client without a store address shows MB_RESTART. The
            // address was added only to the served config table, and this reply lists no files, so
            // it must come from what the earlier start fetched.
            journey.Until(() => Shown() == "MT_UPDATE SPLASH_ERROR_TOO_OLD MB_UPDATE", "The way to the store");
        }
        finally
        {
            Bootstrap.StatusChanged.RemoveListener(Count);
            Directory.Delete(folder, true);
        }
    }

    [Fact]
    public void AHundredStartsLeaveNothingBehind()
    {
        using var journey = new Journey(frameSeconds: 0.1f);
        // Counts each object together with all its descendants.
        static int Count(IEnumerable<SceneObject> objects) => objects.Sum(o => 1 + Count(o.Children));
        var objects = 0;
        // Workers may hold some megabytes at any one moment, so the least of three measures counts.
        var memory = new List<long>();
        for (var i = 0; i < 100; i++)
        {
            journey.Until(() => Scenes.FindOne<Splashes>() != null, "The splash");
            journey.Loop.Step(2);
            // The logo may have ended by itself during the two frames before, and then there is
            // nothing to click.
            Scenes.FindOne<Splashes>()?.OnClick();
            // Most turn back on the way, the others in the harbour.
            if (i % 10 == 9)
                journey.ReachHarbour();
            else
                journey.Until(() => LoadingScreen.Instance.IsAlive() && Bootstrap.Instance?.Status >= State.CONNECTING_REALTIME, "The connection");
            // The tenth round is the first that ends in the harbour, so its count can be compared
            // with that of the last round, which ends there too.
            if (i == 9)
                objects = Count(Scenes.Roots);
            if (i % 10 == 9)
                memory.Add(GC.GetTotalMemory(true));
            // The last round isn't restarted, so that the checks below find the game in the
            // harbour with its connection open.
            if (i < 99)
                AppController.Instance!.Reboot();
            journey.Loop.Step(2);
        }
        // Passing ships and gulls come and go.
        Assert.InRange(Count(Scenes.Roots), 0, objects + 200);
        // Compares rounds 80, 90 and 100 with 10, 20 and 30. The twelve million bytes allowed over
        // those 70 starts come to about 171,000 for each.
        Assert.True(memory.TakeLast(3).Min() < memory.Take(3).Min() + 12_000_000, $"The memory grows with each start: {string.Join(", ", memory)}");
        // The server must have let go of the sessions of the earlier starts as well.
        Assert.Single(journey.Server.Realtime.Sessions);
    }
}
