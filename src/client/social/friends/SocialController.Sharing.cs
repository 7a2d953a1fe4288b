using System.Collections;
using Zorth.Client.Platform;
using Zorth.Engine;

namespace Zorth.Client.Social.Friendships;

/// <summary>What leaves the game: pictures with a text, and what the platform's games service is told.</summary>
public sealed partial class SocialController
{
    private const int PictureWidth = 1920, PictureHeight = 1080;

    /// <summary>The platform's games service.</summary>
    public static ISocialGameService Service { get; set; } = new SocialGameServiceNullImpl();

    public static bool HasGameService => Service is not SocialGameServiceNullImpl;

    /// <summary>A picture of the game's own that is shared; the last one goes when the game starts.</summary>
    private static string ShareFilePath => Path.Combine(UserFolder.Path, "shareimage.png");

    protected override void OnStart() => Authenticate(null);

    /// <param name="callback">Runs when the service has answered, whatever it said; not for who is signed in.</param>
    public static void Authenticate(Action? callback)
    {
        if (HasGameService)
            Log.Info($"[SocialController] Authenticate(), IsAuthenticated={Service.IsAuthenticated}");
        if (Service.IsAuthenticated)
            return;
        Service.Authenticate(success =>
        {
            callback?.Invoke();
            Log.Info($"[SocialController] Authenticate result={success}");
        });
    }

    public static bool IsAuthenticated() => Service.IsAuthenticated;

    public static void Logout() => Service.Logout();

    /// <summary>The service's own screen, as <see cref="ShowLeaderboardUI"/> opens another one.</summary>
    public static void ShowAchievementUI() => Service.ShowAchievementUI();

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

    /// <summary>Takes what the camera sees and offers it. The camera keeps its target, so whoever made it ends it in the callback.</summary>
    public static IEnumerator ShareScreenCaptureAndText(Camera screenShotCamera, string title, string text, Action? callback)
    {
        using var picture = new RenderTexture(PictureWidth, PictureHeight) { Name = "shared picture" };
        screenShotCamera.Target = picture;
        // The scene's softened still is there after one frame, icons of ships a little later.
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

    /// <summary>Offers a picture file, or one from the web, with a text.</summary>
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
        // Each time anew: a tap on the button is answered.
        return new WriteErrorReporter("A picture to share", true).Try(() => PictureFile.Save(path, picture.Width, picture.Height, picture.Read(), true));
    }

    /// <summary>A desktop has no list of programs that take pictures: the game's own dialog stands in for it.</summary>
    public static void ShareImageAndText(string title, string text, string path)
    {
        ShareDialog.Create(title, text, path).Show();
        Analytics.Log("share_clicked", [], true);
    }
}
