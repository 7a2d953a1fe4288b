using System.Collections;
using Zorth.Client.Accounts;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Social.Friendships;

/// <summary>The part that shares pictures outside the game, and reports achievements to the platform's games service.</summary>
public sealed partial class SocialController
{
    private const int PictureWidth = 1920, PictureHeight = 1080;

    /// <summary>The platform's games service.</summary>
    public static ISocialGameService Service { get; set; } = new SocialGameServiceNullImpl();

    public static bool HasGameService => Service is not SocialGameServiceNullImpl;

    /// <summary>The file of the last shared picture. It is deleted when the game starts.</summary>
    private static string ShareFilePath => Path.Combine(UserFolder.Path, "shareimage.png");

    protected override void OnStart() => Authenticate(null);

    /// <param name="callback">Called when the service has answered, whether the player is signed in or not. Not called if the player was signed in before.</param>
    public static void Authenticate(Action? callback)
    {
        if (HasGameService)
            Log.Info($"[SocialController] Authenticate(), IsAuthenticated={Service.IsAuthenticated}");
        // The account of a new session doesn't know the name yet.
        PlayerName.GamesServiceName = Service.UserName;
        if (Service.IsAuthenticated)
            return;
        Service.Authenticate(success =>
        {
            PlayerName.GamesServiceName = Service.UserName;
            callback?.Invoke();
            Log.Info($"[SocialController] Authenticate result={success}");
        });
    }

    public static bool IsAuthenticated() => Service.IsAuthenticated;

    public static void Logout()
    {
        Service.Logout();
        PlayerName.GamesServiceName = null;
    }

    /// <summary>Opens the service's own screen of achievements.</summary>
    public static void ShowAchievementUI() => Service.ShowAchievementUI();

    /// <summary>Opens the service's own screen of leaderboards.</summary>
    public static void ShowLeaderboardUI() => Service.ShowLeaderboardUI();

    public static void ReportProgress(uint id, uint tier, ulong completedAmount)
    {
        if (Service.IsAuthenticated)
            Service.ReportProgress(id, tier, completedAmount, null);
    }

    public static void ReportUnlocked(uint id, uint tier)
    {
        if (Service.IsAuthenticated)
            Service.ReportUnlocked(id, tier, null);
    }

    /// <summary>Takes a picture with a camera and opens a dialog to share it. The callback should destroy the camera.</summary>
    public static IEnumerator ShareScreenCaptureAndText(Camera screenShotCamera, string title, string text, Action? callback)
    {
        using var picture = new RenderTexture(PictureWidth, PictureHeight) { Name = "shared picture" };
        screenShotCamera.Target = picture;
        // The blurred background needs one frame, icons of ships some more.
        for (var frame = 0; frame < 3 || Sprite.ArePending && frame < 200; frame++)
            yield return Wait.EndOfFrame;
        var path = Path.Combine(UserFolder.Path, "screenshot.png");
        var isWritten = TryWrite(path, picture);
        screenShotCamera.Target = null;
        screenShotCamera.Draws = false;
        if (isWritten)
            ShareImageAndText(title, text, path);
        callback?.Invoke();
    }

    /// <summary>Opens a dialog to share a picture with a text.</summary>
    /// <param name="source">A file or a web address.</param>
    public static IEnumerator ShareImageFromResources(string title, string text, string source)
    {
        byte[]? file = null;
        if (source.Contains("://", StringComparison.Ordinal))
        {
            using var request = WebRequest.Get(source);
            while (!request.IsOver)
                yield return null;
            if (request.Status == 200)
                file = request.Body;
        }
        else if (File.Exists(source))
        {
            file = File.ReadAllBytes(source);
        }
        if (file == null || Texture.FromFile(file) is not { } picture)
        {
            Log.Warning("A picture to share can't be read");
            yield break;
        }
        if (TryWrite(ShareFilePath, picture))
            ShareImageAndText(title, text, ShareFilePath);
    }

    private static bool TryWrite(string path, Texture picture)
    {
        // A new reporter each time, so that the player sees the error after each click.
        return new WriteErrorReporter("A picture to share", true).Try(() => PictureFile.Save(path, picture.Width, picture.Height, picture.Read(), true));
    }

    /// <summary>Opens a dialog to share a picture file with a text.</summary>
    public static void ShareImageAndText(string title, string text, string path)
    {
        ShareDialog.Create(title, text, path).Show();
        Analytics.Log("share_clicked", [], true);
    }
}
