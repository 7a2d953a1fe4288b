namespace Zorth.Engine;

/// <summary>Reads and renders the sounds and music of content/sounds, and finds those that an event plays.</summary>
public sealed class SoundBook
{
    private readonly Dictionary<string, SoundRecipe> m_recipes = [];
    private readonly Dictionary<string, MusicPiece> m_pieces = [];
    private readonly Dictionary<string, MusicPart> m_parts = [];
    private readonly Dictionary<string, MusicPlayer> m_players = [];
    private readonly Dictionary<string, MusicSet> m_sets = [];
    private readonly Dictionary<string, string> m_events = [];
    private readonly Dictionary<string, Task<SoundBuffer[]>> m_rendered = [];

    /// <summary>The errors in the files. Everything else is used.</summary>
    public List<string> Problems { get; } = [];

    public IReadOnlyCollection<string> RecipeNames => m_recipes.Keys;

    public IReadOnlyCollection<string> EventNames => m_events.Keys;

    public IReadOnlyCollection<string> SetNames => m_sets.Keys;

    /// <summary>All sounds that events can play, with their options.</summary>
    internal IEnumerable<string> Effects => m_recipes.Keys.Concat(m_events.Values.Where(line => !IsPiece(line))).Distinct().ToArray();

    /// <summary>The names of all pieces; those that depend on a set have its name before them.</summary>
    public IEnumerable<string> PieceNames => m_pieces.Values.SelectMany(p => p.Bpm > 0 ? [p.Name] : m_sets.Keys.Select(s => $"{s}/{p.Name}"));

    public static SoundBook Read(string folder)
    {
        var book = new SoundBook();
        if (!Directory.Exists(folder))
            return book;
        foreach (var file in Directory.EnumerateFiles(folder, "*.txt").Order(StringComparer.Ordinal))
            book.ReadFile(file);
        return book;
    }

    /// <summary>Reads a file with one recipe on each line. Indented lines continue the one before.</summary>
    private void ReadFile(string file)
    {
        var lines = File.ReadAllLines(file);
        for (var i = 0; i < lines.Length; i++)
        {
            var text = StripRemark(lines[i]);
            var start = i;
            if (text.Length == 0)
                continue;
            while (i + 1 < lines.Length && lines[i + 1].Length > 0 && char.IsWhiteSpace(lines[i + 1][0]))
            {
                var more = StripRemark(lines[++i]);
                if (more.Length > 0)
                    text += (more[0] is '|' or ';' || text.EndsWith('|') ? " " : " | ") + more;
            }
            try
            {
                Add(Path.GetFileNameWithoutExtension(file), text);
            }
            catch (Exception e) when (e is FormatException or ArgumentException or IndexOutOfRangeException)
            {
                Problems.Add(new SoundException(Path.GetFileName(file), start + 1, e.Message).Message);
            }
        }
    }

    private static string StripRemark(string line)
    {
        var remark = line.IndexOf("//", StringComparison.Ordinal);
        return (remark < 0 ? line : line[..remark]).Trim();
    }

    private void Add(string file, string text)
    {
        var space = text.IndexOf(' ');
        var word = space < 0 ? text : text[..space];
        var rest = space < 0 ? "" : text[(space + 1)..];
        switch (file)
        {
            case "events":
                foreach (var name in word.Split(','))
                    m_events.Add(name, rest);
                break;
            case "players":
                m_players.Add(word, MusicPlayer.Parse(text));
                break;
            case "music" when word == "part":
                foreach (var part in rest.Split(';', StringSplitOptions.TrimEntries))
                {
                    var end = part.IndexOf(' ');
                    m_parts.Add(part[..end], MusicPart.Parse(part[..end], part[(end + 1)..]));
                }
                break;
            case "music" when word == "set":
                var options = rest.Split(' ', StringSplitOptions.RemoveEmptyEntries);
                var roles = options.Skip(1).Select(o => o.Split('=')).ToDictionary(o => o[0], o => o[1]);
                m_sets.Add(options[0], new MusicSet(options[0], Sweep.Number(roles["bpm"]), roles, roles.GetValueOrDefault("scale", "")));
                break;
            case "music":
                m_pieces.Add(word, MusicPiece.Parse(text));
                break;
            default:
                m_recipes.Add(word, SoundRecipe.Parse(text));
                break;
        }
    }

    internal MusicPart Part(string name) => m_parts.GetValueOrDefault(name) ?? throw new FormatException($"there is no part \"{name}\"");

    internal MusicPlayer Player(string name) => m_players.GetValueOrDefault(name) ?? throw new FormatException($"there is no player \"{name}\"");

    /// <summary>The tempo of a set, in beats a minute.</summary>
    public float BpmOf(string set) => m_sets.TryGetValue(set, out var found) ? found.Bpm : 0;

    /// <summary>Finds what an event plays: the text of its own line or, without one, the recipe or piece with its name or with the last part of it. Null if there is none.</summary>
    public string? Resolve(string eventName)
    {
        if (m_events.TryGetValue(eventName, out var line))
            return line;
        if (IsPiece(eventName) || m_recipes.ContainsKey(eventName))
            return eventName;
        var last = eventName[(eventName.LastIndexOf('/') + 1)..];
        return m_events.TryGetValue(last, out line) ? line : m_recipes.ContainsKey(last) ? last : null;
    }

    internal bool IsPiece(string name) => FindPiece(name).Piece != null;

    private (MusicPiece? Piece, MusicSet? Set) FindPiece(string name)
    {
        if (m_pieces.TryGetValue(name, out var own) && own.Bpm > 0)
            return (own, null);
        var slash = name.IndexOf('/');
        return slash > 0 && m_sets.TryGetValue(name[..slash], out var set) && m_pieces.TryGetValue(name[(slash + 1)..], out var piece) ? (piece, set) : default;
    }

    /// <summary>The recipe for a resolved text such as "star up=3"; null for music.</summary>
    internal SoundRecipe? Recipe(string resolved)
    {
        if (m_recipes.TryGetValue(resolved, out var plain))
            return plain;
        var words = resolved.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length < 2 || !m_recipes.TryGetValue(words[0], out var recipe))
            return null;
        return m_recipes[resolved] = recipe.With(resolved, words.Skip(1));
    }

    /// <summary>Renders all versions of a sound or piece on another thread and keeps the result.</summary>
    public Task<SoundBuffer[]> Render(string resolved)
    {
        lock (m_rendered)
        {
            if (m_rendered.TryGetValue(resolved, out var known))
                return known;
            var recipe = IsPiece(resolved) ? null : Recipe(resolved);
            return m_rendered[resolved] = Task.Run(() =>
            {
                if (recipe != null)
                    return Enumerable.Range(0, recipe.Versions).Select(recipe.Render).ToArray();
                var (piece, set) = FindPiece(resolved);
                return piece == null ? [] : [new MusicRenderer(this, piece, set).Render()];
            });
        }
    }

    /// <summary>Frees the rendered pieces whose names begin with a text, since music needs much memory.</summary>
    public void Forget(string start)
    {
        lock (m_rendered)
        {
            foreach (var name in m_rendered.Keys.Where(k => k.StartsWith(start, StringComparison.Ordinal)).ToArray())
                m_rendered.Remove(name);
        }
    }
}
