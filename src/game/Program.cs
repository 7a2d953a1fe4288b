/*
 * Reads the options, prepares the user folder, the log and the error messages, then hands over to
 * the one mode that the options choose. The exit code is 2 for a bad command line, 1 for missing
 * content or an exception, and otherwise what the mode returns. The log opens before the content
 * is checked, so that a missing folder is logged too.
 */
using Zorth.Engine;
using Zorth.Game;

TerminalConsole.Attach();
Options options;
try
{
    options = Options.Parse(args);
}
catch (FormatException e)
{
    Console.Error.WriteLine(e.Message);
    return 2;
}
if (options.AsksForHelp)
{
    Console.WriteLine(Options.Help);
    return 0;
}

// "running" claims the player's settings, which a server alone doesn't use; "serving" claims their captain, which a game on another server doesn't use.
var isSecond = !UserFolder.Claim([.. options.Serve == null ? (string[])["running"] : [], .. options.Environment == null ? (string[])["serving"] : []]);
if (isSecond)
    Console.WriteLine($"The game runs already. This one has {(options.Environment == null ? "a captain" : "settings")} of its own.");
var logFile = Path.Combine(UserFolder.Path, options.Serve == null ? "gullwake.log" : "server.log");
Log.ToFile(logFile);
// This logs exceptions on other threads, which the catch below can't reach.
AppDomain.CurrentDomain.UnhandledException += (_, end) => Log.Exception((Exception)end.ExceptionObject, "The game ends");
var hasPlayer = options.Serve == null && !options.PlaysByItself;
GameWindow.DrawingFailed = reason => Notices.TellOfMissingOpenGL(reason, hasPlayer);
if (!Content.IsThere)
{
    Notices.TellOfMissingContent(hasPlayer);
    return 1;
}
try
{
    // The first match wins: serving beats everything, and a tour beats a demo.
    return options switch
    {
        { Serve: { } settingsFile } => ServerMode.Run(options, settingsFile),
        { Sea: true, Demo: false } => SeaMode.Run(options),
        { Tour: { } folder } => TourMode.Run(options, folder, isSecond),
        { Demo: true } => DemoMode.Run(options, isSecond),
        { Road: { } folder } => RoadMode.Run(options, folder, isSecond),
        _ => PlayMode.Run(options, isSecond),
    };
}
catch (Exception e)
{
    Log.Exception(e, "The game ends");
    if (hasPlayer)
        Notices.TellOfCrash(logFile);
    return 1;
}
