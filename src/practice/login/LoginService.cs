using System.Security.Cryptography;
using System.Text;
using Zorth.Engine;
using Zorth.Login;
using Zorth.Proto;
using Zorth.Rules.Net;
using Request = Zorth.Login.Login;

namespace Zorth.Practice;

/// <summary>Answers login requests: with the player's account, the data files that the client lacks, and the address and keys of the realtime server.</summary>
public sealed class LoginService(PracticeServer server, byte[] clientKey, byte[] serverKey)
{
    /// <summary>Seconds for which an access token is valid.</summary>
    private const int TokenLifetime = 3600;

    /// <summary>Replaces the answer to a login, so that tests can simulate a ban, maintenance or a redirect; if it returns null, the usual answer is sent.</summary>
    public Func<Request, LoginResponse?>? Override { get; set; }

    /// <summary>Answers an HTTP request with status and body; both bodies are encrypted.</summary>
    public (int Status, byte[] Body) Answer(string path, byte[] body)
    {
        try
        {
            // The simulated store, where purchases for money are made.
            if (path == "/practice_store")
                return (PurchaseState.TryAdd(server.Account, Encoding.UTF8.GetString(LoginCipher.Decrypt(body, clientKey))) ? 200 : 404, []);
            object? answer = path switch
            {
                "/login2" => Read<Request>(body) is var request && Override?.Invoke(request) is { } other ? other : Answer(request),
                "/refresh" => new RefreshResponse { code = RefreshResponse.Code.OK, pexil_info = MakeToken() },
                "/google_play_2" => new GooglePlayResponse { code = GooglePlayResponse.Code.OK, token = LinkToken(path) },
                "/face_book_2" => new FaceBookResponse { code = FaceBookResponse.Code.OK, token = LinkToken(path) },
                "/game_center_2" => new GameCenterResponse { code = GameCenterResponse.Code.OK, token = LinkToken(path) },
                "/sign_in_with_apple" => new SignInWithAppleResponse { code = SignInWithAppleResponse.Code.OK, token = LinkToken(path) },
                _ => null,
            };
            return answer == null ? (404, []) : (200, LoginCipher.Encrypt(Serializer.ToBytes(answer), serverKey));
        }
        catch (Exception e)
        {
            Log.Warning($"Practice server: a login request can't be read: {e.Message}");
            return (400, []);
        }
    }

    private T Read<T>(byte[] body) where T : class => Serializer.Parse<T>(LoginCipher.Decrypt(body, clientKey));

    /// <summary>Makes the usual answer to a login; an override may start from it.</summary>
    public LoginResponse Answer(Request request)
    {
        var response = new LoginResponse { server_version = request.version ?? "" };
        // The client sends the tag only with its first login, which may just tell it that files are missing.
        if (request.replay_tag.Length > 0)
            server.RequestedReplay = request.replay_tag;
        if (!HasAllFiles(request))
        {
            // The client deletes every file that isn't listed, so all are listed.
            response.code = LoginResponse.Code.ASSETS_MISSING;
            foreach (var file in server.Files.All)
                response.asset_info.Add(new Asset { name = file.Name, hash = file.Hash, url = $"{server.Address}{DataFiles.Folder}{Uri.EscapeDataString(file.Name)}" });
            return response;
        }
        if (request.create_new_account)
            server.StartNewGame();
        var profile = server.Account.Get<ProfileState>();
        var version = request.protocol_version == ProtocolVersion.V2 ? 2 : 1;
        var keys = server.Realtime.PrepareSession(version);
        var endpoint = server.Realtime.EndPoint;
        response.code = LoginResponse.Code.OK;
        response.account_id = profile.AccountId;
        response.accounts.Add(new global::Zorth.Login.Account { account_id = profile.AccountId, display_name = profile.Name, level = 1, badge = profile.Badge });
        response.pexil_info = MakeToken();
        response.refresh_nonce = RandomNumberGenerator.GetBytes(16);
        response.refresh_data = Encoding.UTF8.GetBytes(profile.AccountId);
        response.refresh_sig = RandomNumberGenerator.GetBytes(16);
        response.login_info = new LoginInfo
        {
            ip = BitConverter.ToUInt32(endpoint.Address.GetAddressBytes()),
            port = (uint)endpoint.Port,
            session_id = keys.SessionId,
            client_secret = keys.ClientSecret,
            server_secret = keys.ServerSecret,
            protocol_version = version == 2 ? ProtocolVersion.V2 : ProtocolVersion.V1,
        };
        return response;
    }

    private bool HasAllFiles(Request request)
    {
        var clientFiles = request.assets.Select(a => (a.name, a.hash)).ToHashSet();
        return clientFiles.Count == server.Files.All.Count && server.Files.All.All(file => clientFiles.Contains((file.Name, file.Hash)));
    }

    /// <summary>Makes the JSON text with an access token. This server never checks the token.</summary>
    private static string MakeToken() =>
        $$"""{"accessToken":"{{Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16))}}","accessTokenExpiresIn":{{TokenLifetime}}}""";

    /// <summary>Makes the token that confirms that the account was linked to a platform's.</summary>
    private static string LinkToken(string path) => "practice" + path;
}
