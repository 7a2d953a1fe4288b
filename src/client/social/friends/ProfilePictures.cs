using Zorth.Client.Accounts;
using Zorth.Client.Battle.Sim;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Social.Friendships;

/// <summary>Loads the profile pictures that were downloaded from the social network. Each file is read once in a session.</summary>
public static class ProfilePictures
{
    private sealed class State
    {
        public readonly Dictionary<uint, Sprite?> Known = [];
    }

    public static string Folder => Path.Combine(UserFolder.Path, "avatars");

    /// <summary>The path of a player's picture; null if the id could lead outside the folder.</summary>
    public static string? PathOf(string? networkId) =>
        !string.IsNullOrEmpty(networkId) && networkId.All(c => char.IsAsciiLetterOrDigit(c) || c is '_' or '-') ? Path.Combine(Folder, $"avatar_{networkId}.jpg") : null;

    /// <summary>Shows a player's picture, or another one if there is none.</summary>
    public static void Load(string? networkId, uint userId, Image image, Sprite? fallback)
    {
        var known = Account.Current.Get<State>().Known;
        if (!known.TryGetValue(userId, out var sprite))
            known[userId] = sprite = Read(PathOf(networkId));
        image.Sprite = sprite ?? fallback;
    }

    /// <summary>Replaces a portrait by the profile picture, if it is the local player or a friend and has one.</summary>
    public static void Show(uint userId, Image portrait)
    {
        var friend = SocialController.Instance?.GetFriend(userId);
        var id = userId == PlayedMap.PlayerID ? ZorthPrefs.GetString("FACE_BOOK_ID") : friend?.status == FriendStatus.Status.MUTUAL ? friend.facebook_id : "";
        if (!string.IsNullOrEmpty(id))
            Load(id, userId, portrait, portrait.Sprite);
    }

    private static Sprite? Read(string? path)
    {
        try
        {
            return path != null && File.Exists(path) && Texture.FromFile(File.ReadAllBytes(path)) is { } texture ? Sprite.From(texture) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"A picture can't be read: {e.Message}");
            return null;
        }
    }
}
