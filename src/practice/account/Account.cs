using System.Globalization;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>A time in which premium ran without a break; a part of <see cref="LastPlayedState"/>.</summary>
public sealed record PremiumTime(DateTimeOffset From, DateTimeOffset Until);

/// <summary>
/// The player's state: a part for every feature, all in one file. A part is a plain class whose fields and properties are kept;
/// the feature asks for it with <see cref="Get"/> and changes it, the rest happens by itself.
/// </summary>
public sealed class Account
{
    /// <summary>Clocks are put right by this much every now and then.</summary>
    private static readonly TimeSpan s_slack = TimeSpan.FromMinutes(5);

    private readonly AccountFile? m_file;
    private readonly JsonObject m_stored;
    private readonly Dictionary<Type, object> m_parts = [];

    /// <summary>What a newer game keeps in the parts that were read, and this one doesn't know.</summary>
    private readonly List<(Type Part, AccountPartReader.Foreign Entry)> m_foreign = [];
    private string m_written;

    /// <summary>Without a path nothing is kept.</summary>
    public Account(string? path)
    {
        m_file = path == null ? null : new AccountFile(path);
        m_stored = m_file?.Content ?? [];
        m_written = m_stored.ToJsonString(AccountPartReader.Json);
    }

    /// <summary>Whether the captain of the last session is here.</summary>
    public AccountLoadResult Fate => m_file?.Fate ?? AccountLoadResult.Whole;

    /// <summary>This feature's part; made anew on the first visit.</summary>
    public T Get<T>() where T : class, new()
    {
        if (!m_parts.TryGetValue(typeof(T), out var part))
            m_parts[typeof(T)] = part = Read(typeof(T)) ?? new T();
        return (T)part;
    }

    /// <summary>The name under which the file has this part, which may be one of those that it had before.</summary>
    private string FindName(Type type) =>
        m_stored.ContainsKey(type.Name) ? type.Name : type.GetCustomAttribute<FormerlyAttribute>()?.Names.FirstOrDefault(m_stored.ContainsKey) ?? type.Name;

    private object? Read(Type type)
    {
        var name = FindName(type);
        if (m_stored[name] is not { } stored)
            return null;
        m_stored.Remove(name);
        var (lost, foreign) = (new List<string>(), new List<AccountPartReader.Foreign>());
        var part = AccountPartReader.Read(stored, type, lost, foreign);
        m_foreign.AddRange(foreign.Select(entry => (type, entry)));
        if (lost.Count > 0)
            Log.Error($"The practice account has {lost.Count} values that can't be read, the first at {lost[0]}. The old file is kept as {m_file!.KeepCopy()}");
        return part;
    }

    /// <summary>Begins a new game; the old one is kept beside it.</summary>
    public void StartAnew()
    {
        Save();
        m_file?.SetAside();
        m_parts.Clear();
        m_foreign.Clear();
        m_stored.Clear();
        m_written = "";
    }

    /// <summary>
    /// Notes that the game is played at this moment. Where the machine's clock was set back since, all moments of the account move back
    /// with it: what was to take another hour still does, instead of weeks. Premium, which is paid for, gets back what was used up ahead of time.
    /// </summary>
    public void KeepTime(DateTimeOffset now)
    {
        var last = Get<LastPlayedState>().At;
        if ((now - last).Duration() <= s_slack)
            return;
        if (now < last)
        {
            var premium = Get<LastPlayedState>().Premium;
            Store();
            m_parts.Clear();
            m_foreign.Clear();
            // The world stays as old as it is.
            var world = FindName(typeof(WorldState));
            foreach (var (_, part) in m_stored.Where(part => part.Key != world).ToArray())
                Move(part, now - last);
            ReturnPremium(premium, now);
        }
        else if (Get<ProfileState>().PremiumUntil is { } end && end > last)
        {
            NotePremium(Get<LastPlayedState>().Premium, last, end < now ? end : now);
        }
        Get<LastPlayedState>().At = now;
    }

    private static void NotePremium(List<PremiumTime> times, DateTimeOffset from, DateTimeOffset until)
    {
        if (times.Count > 0 && times[^1].Until == from)
            times[^1] = times[^1] with { Until = until };
        else
            times.Add(new PremiumTime(from, until));
    }

    /// <summary>The clock was ahead: what of premium ran after the present moment is still to come.</summary>
    private void ReturnPremium(List<PremiumTime> times, DateTimeOffset now)
    {
        static DateTimeOffset Later(DateTimeOffset one, DateTimeOffset other) => one > other ? one : other;
        var used = TimeSpan.FromTicks(times.Where(time => time.Until > now).Sum(time => (time.Until - Later(time.From, now)).Ticks));
        if (used > TimeSpan.Zero)
            Get<ProfileState>().PremiumUntil = Later(Get<ProfileState>().PremiumUntil ?? now, now) + used;
        Get<LastPlayedState>().Premium = [.. times.Where(time => time.From < now).Select(time => time.Until > now ? time with { Until = now } : time)];
    }

    private static void Move(JsonNode? node, TimeSpan by)
    {
        switch (node)
        {
            case JsonObject members:
                foreach (var (_, value) in members.ToArray())
                    Move(value, by);
                break;
            case JsonArray elements:
                foreach (var value in elements.ToArray())
                    Move(value, by);
                break;
            // Never and always stay what they are.
            case JsonValue value when value.TryGetValue(out string? text)
                && DateTimeOffset.TryParseExact(text, "yyyy-MM-ddTHH:mm:ss.FFFFFFFzzz", CultureInfo.InvariantCulture, DateTimeStyles.None, out var moment)
                && moment.Year is > 1000 and < 9000:
                value.ReplaceWith(moment + by);
                break;
        }
    }

    private void Store()
    {
        foreach (var (type, part) in m_parts)
            m_stored[type.Name] = JsonSerializer.SerializeToNode(part, type, AccountPartReader.Json);
        foreach (var (type, entry) in m_foreign)
            entry.PutBack(m_stored[type.Name]);
    }

    /// <summary>Writes the file if anything has changed.</summary>
    public void Save()
    {
        if (m_file == null)
            return;
        Store();
        var text = m_stored.ToJsonString(AccountPartReader.Json);
        if (m_stored.Count > 0 && text != m_written && m_file.Write(text))
            m_written = text;
    }
}
