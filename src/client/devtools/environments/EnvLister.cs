using System.Collections;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.DevTools;

/// <summary>The servers that a developer can choose from: settings files in the game's data folder, and those that a list on the web names.</summary>
public sealed class EnvLister
{
    public enum Status
    {
        IDLE,
        UPDATING,
        ERROR,
    }

    private const string TestName = "ci";

    /// <summary>Where the list lies; none by default. Each of its lines is a name, "=" and the address of a login service, which shares the keys in force.</summary>
    public static string ENV_LIST_URL => Environment.GetEnvironmentVariable("GULLWAKE_ENVIRONMENTS") ?? "";

    /// <summary>Of settings files as <c>--serve</c> writes them; a file's name is the environment's.</summary>
    public static string Folder => Path.Combine(UserFolder.Path, "environments");

    private Dictionary<string, string> m_envs = [], m_fromWeb = [];

    public Status State { get; private set; }

    public IReadOnlyDictionary<string, string> Environments => m_envs;

    public KeyValuePair<string, string>[] SortedEnvironments
    {
        get
        {
            var sorted = m_envs.ToArray();
            Array.Sort(sorted, (a, b) => CompareEnv(a.Key, b.Key));
            return sorted;
        }
    }

    public static bool HasAny => ENV_LIST_URL.Length > 0 || Files.Length > 0;

    private static string[] Files => Directory.Exists(Folder) ? Directory.GetFiles(Folder, "*.json") : [];

    public static int Weight(string envName) => envName switch
    {
        "dev" => -4,
        "int" => -3,
        "stage" => -2,
        "live" => -1,
        TestName => 1,
        _ => 0,
    };

    public static int CompareEnv(string e0, string e1) =>
        Weight(e0) != Weight(e1) ? Weight(e0).CompareTo(Weight(e1)) : string.Compare(e0, e1, StringComparison.CurrentCulture);

    /// <summary>Reads all anew. If the web doesn't answer, what it said before stays; the files are offered all the same.</summary>
    public IEnumerator Refresh()
    {
        State = Status.UPDATING;
        var isKnown = true;
        if (ENV_LIST_URL is { Length: > 0 } address)
        {
            using var request = WebRequest.Get(address);
            while (!request.IsOver)
                yield return null;
            isKnown = request.Error == null && request.Status == 200;
            if (isKnown)
                m_fromWeb = Parse(request.Text);
        }
        m_envs = new(m_fromWeb);
        foreach (var file in Files)
            m_envs[Path.GetFileNameWithoutExtension(file)] = file;
        State = isKnown ? Status.IDLE : Status.ERROR;
    }

    /// <summary>The last of several lines with one name counts.</summary>
    public static Dictionary<string, string> Parse(string list)
    {
        var found = new Dictionary<string, string>();
        foreach (var line in list.Split('\n'))
        {
            if (line.Split('=', 2, StringSplitOptions.TrimEntries) is [var name, var address])
                found[name] = address;
        }
        return found;
    }

    /// <summary>Points the game at an environment; false if it isn't one that the game may talk to.</summary>
    public bool Use(string name)
    {
        if (!m_envs.TryGetValue(name, out var where))
            return false;
        if (File.Exists(where) && Path.GetDirectoryName(where) == Folder)
        {
            ServerEnvironment.UseFile(where);
            ServerEnvironment.Name = name;
            return true;
        }
        if (!ServerSettings.IsSafeAddress(where))
            return false;
        (ServerEnvironment.Name, ServerEnvironment.ServerURL) = (name, where.TrimEnd('/'));
        return true;
    }
}
