using System.Collections;
using Zorth.Client.Startup;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.DevTools;

/// <summary>Lists the servers that a developer can choose from. They come from settings files in the game's data folder and from a list on the web.</summary>
public sealed class EnvLister
{
    public enum Status
    {
        IDLE,
        UPDATING,
        ERROR,
    }

    private const string TestName = "ci";

    /// <summary>The address of the list on the web; "" if there is none. Each line has a name, "=" and the address of a login service that uses the game's current keys.</summary>
    public static string ENV_LIST_URL => Environment.GetEnvironmentVariable("GULLWAKE_ENVIRONMENTS") ?? "";

    /// <summary>The folder of settings files, as <c>--serve</c> writes them. A file's name is that of the environment.</summary>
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

    /// <summary>The order of the known environments in the list; lower ones come first.</summary>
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

    /// <summary>Reads both lists again. If the web doesn't answer, its last list stays.</summary>
    public IEnumerator Refresh()
    {
        State = Status.UPDATING;
        var hasWebList = true;
        if (ENV_LIST_URL is { Length: > 0 } address)
        {
            using var request = WebRequest.Get(address);
            while (!request.IsOver)
                yield return null;
            hasWebList = request.Error == null && request.Status == 200;
            if (hasWebList)
                m_fromWeb = Parse(request.Text);
        }
        m_envs = new(m_fromWeb);
        foreach (var file in Files)
            m_envs[Path.GetFileNameWithoutExtension(file)] = file;
        State = hasWebList ? Status.IDLE : Status.ERROR;
    }

    /// <summary>Reads a list of names and addresses. If a name occurs several times, its last line counts.</summary>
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

    /// <summary>Lets the game use an environment. Returns false if that is unknown or its address isn't safe.</summary>
    public bool Use(string name)
    {
        if (!m_envs.TryGetValue(name, out var location))
            return false;
        if (File.Exists(location) && Path.GetDirectoryName(location) == Folder)
        {
            ServerEnvironment.UseFile(location);
            ServerEnvironment.Name = name;
            return true;
        }
        if (!ServerSettings.IsSafeAddress(location))
            return false;
        (ServerEnvironment.Name, ServerEnvironment.ServerURL) = (name, location.TrimEnd('/'));
        return true;
    }
}
