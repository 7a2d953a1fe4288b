using System.Globalization;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>
/// Stores the player's state in one file, with a part for every feature. A part is a plain class whose fields and properties are saved;
/// features get theirs with <see cref="Get"/> and change it.
/// </summary>
public sealed class Account
{
    /// <summary>The account isn't adjusted to smaller differences of the clock, since systems correct their clocks now and then.</summary>
    private static readonly TimeSpan s_clockTolerance = TimeSpan.FromMinutes(5);

    private readonly AccountFile? m_file;

    /// <summary>The parts as JSON, by name. Those in <see cref="m_parts"/> are written back to it before each save.</summary>
    private readonly JsonObject m_stored;

    /// <summary>The parts that were asked for so far.</summary>
    private readonly Dictionary<Type, object> m_parts = [];

    /// <summary>Entries of the parts read so far that only a newer version of the game knows; they are written back.</summary>
    private readonly List<(Type Part, AccountPartReader.UnknownEntry Entry)> m_unknown = [];

    /// <summary>The account's JSON as it was last loaded or saved.</summary>
    private string m_savedText;

    /// <summary>Loads the account from a file; without a path it starts empty and is never saved.</summary>
    public Account(string? path)
    {
        m_file = path == null ? null : new AccountFile(path);
        m_stored = m_file?.Content ?? [];
        m_savedText = m_stored.ToJsonString(AccountPartReader.JsonOptions);
    }

    /// <summary>Tells how much of the stored account could be loaded.</summary>
    public AccountLoadResult LoadResult => m_file?.LoadResult ?? AccountLoadResult.Whole;

    /// <summary>Gets a part of the account, and creates it if there is none yet.</summary>
    public T Get<T>() where T : class, new()
    {
        if (!m_parts.TryGetValue(typeof(T), out var part))
            m_parts[typeof(T)] = part = ReadPart(typeof(T)) ?? new T();
        return (T)part;
    }

    /// <summary>Finds the name under which the file has a part: its class name, or one that the class had before.</summary>
    private string FindName(Type type) =>
        m_stored.ContainsKey(type.Name) ? type.Name : type.GetCustomAttribute<FormerlyAttribute>()?.Names.FirstOrDefault(m_stored.ContainsKey) ?? type.Name;

    private object? ReadPart(Type type)
    {
        var name = FindName(type);
        if (m_stored[name] is not { } stored)
            return null;
        m_stored.Remove(name);
        var (damaged, unknown) = (new List<string>(), new List<AccountPartReader.UnknownEntry>());
        var part = AccountPartReader.Read(stored, type, damaged, unknown);
        m_unknown.AddRange(unknown.Select(entry => (type, entry)));
        if (damaged.Count > 0)
            Log.Error($"The practice account has {damaged.Count} values that can't be read, the first at {damaged[0]}. The old file is kept as {m_file!.CopyDamagedFile()}");
        return part;
    }

    /// <summary>Starts a new game with an empty account; the old file is kept beside it.</summary>
    public void StartNewGame()
    {
        Save();
        m_file?.Archive();
        m_parts.Clear();
        m_unknown.Clear();
        m_stored.Clear();
        m_savedText = "";
    }

    /// <summary>
    /// Records the current time as last played. If the machine's clock was set back since, all times in the account are shifted back with it,
    /// so that what was to take another hour still does. Premium time that was used up while the clock was ahead is given back; so is what passes when a clock that
    /// was behind is put right.
    /// </summary>
    public void AdjustToClock(DateTimeOffset now)
    {
        var last = Get<LastPlayedState>().Time;
        if ((now - last).Duration() <= s_clockTolerance)
            return;
        if (now < last)
        {
            var (premium, clock, end) = (Get<LastPlayedState>().PremiumTimes, Get<ClockState>(), Get<ProfileState>().PremiumUntil);
            SerializeParts();
            m_parts.Clear();
            m_unknown.Clear();
            // The world's start is not shifted: its captains would change.
            var world = FindName(typeof(WorldState));
            foreach (var (_, part) in m_stored.Where(part => part.Key != world).ToArray())
                ShiftTimes(part, now - last);
            ReturnPremium(premium, now);
            // If no premium was set back with it the last time, the clock was ahead then, and right until now.
            (clock.SetBackFrom, clock.SetBackTo) = (clock.SetBackFrom > last && clock.PremiumSetBack > TimeSpan.Zero ? clock.SetBackFrom : last, now);
            if (end > last)
                clock.PremiumSetBack += (end - Get<ProfileState>().PremiumUntil!).Value;
            m_parts[typeof(ClockState)] = clock;
        }
        else
        {
            Get<ClockState>().PlayedBefore = last.ToUnixTimeSeconds();
            last = EndSetback(last, now);
            if (Get<ProfileState>().PremiumUntil is { } end && end > last)
                AddPremiumTime(Get<LastPlayedState>().PremiumTimes, last, end < now ? end : now);
        }
        Get<LastPlayedState>().Time = now;
    }

    /// <summary>
    /// Checks whether the clock has come to where it was before it was set back. If it got there at once, and not by and by, it was behind and is right again: premium
    /// then ends when it did before.
    /// </summary>
    /// <returns>The time since which premium counts as used.</returns>
    private DateTimeOffset EndSetback(DateTimeOffset last, DateTimeOffset now)
    {
        var clock = Get<ClockState>();
        if (clock.SetBackFrom is not { } from || now < from)
            return last;
        var premium = clock.PremiumSetBack;
        (clock.SetBackFrom, clock.PremiumSetBack) = (null, default);
        if (last - clock.SetBackTo > (from - clock.SetBackTo) / 2)
            return last;
        Get<ProfileState>().PremiumUntil += premium;
        // Premium that wasn't set back with the clock has been used since: such a clock was right, and is ahead once more.
        return last + premium < from ? last + premium : from;
    }

    private static void AddPremiumTime(List<PremiumTime> times, DateTimeOffset from, DateTimeOffset until)
    {
        if (times.Count > 0 && times[^1].Until == from)
            times[^1] = times[^1] with { Until = until };
        else
            times.Add(new PremiumTime(from, until));
    }

    /// <summary>Gives back the premium time that was used up after <paramref name="now"/>, while the machine's clock was ahead.</summary>
    private void ReturnPremium(List<PremiumTime> times, DateTimeOffset now)
    {
        static DateTimeOffset Later(DateTimeOffset one, DateTimeOffset other) => one > other ? one : other;
        var used = TimeSpan.FromTicks(times.Where(time => time.Until > now).Sum(time => (time.Until - Later(time.From, now)).Ticks));
        if (used > TimeSpan.Zero)
            Get<ProfileState>().PremiumUntil = Later(Get<ProfileState>().PremiumUntil ?? now, now) + used;
        Get<LastPlayedState>().PremiumTimes = [.. times.Where(time => time.From < now).Select(time => time.Until > now ? time with { Until = now } : time)];
    }

    private static void ShiftTimes(JsonNode? node, TimeSpan by)
    {
        switch (node)
        {
            case JsonObject members:
                foreach (var (_, value) in members.ToArray())
                    ShiftTimes(value, by);
                break;
            case JsonArray elements:
                foreach (var value in elements.ToArray())
                    ShiftTimes(value, by);
                break;
            // The lowest and highest dates stand for never and always, and stay.
            case JsonValue value when value.TryGetValue(out string? text)
                && DateTimeOffset.TryParseExact(text, "yyyy-MM-ddTHH:mm:ss.FFFFFFFzzz", CultureInfo.InvariantCulture, DateTimeStyles.None, out var moment)
                && moment.Year is > 1000 and < 9000:
                value.ReplaceWith(moment + by);
                break;
        }
    }

    private void SerializeParts()
    {
        foreach (var (type, part) in m_parts)
            m_stored[type.Name] = JsonSerializer.SerializeToNode(part, type, AccountPartReader.JsonOptions);
        foreach (var (type, entry) in m_unknown)
            entry.Restore(m_stored[type.Name]);
    }

    /// <summary>Writes the account to its file if anything has changed.</summary>
    public void Save()
    {
        if (m_file == null)
            return;
        SerializeParts();
        var text = m_stored.ToJsonString(AccountPartReader.JsonOptions);
        if (m_stored.Count > 0 && text != m_savedText && m_file.Write(text))
            m_savedText = text;
    }
}
