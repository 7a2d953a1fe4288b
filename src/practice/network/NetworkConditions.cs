using System.Globalization;

namespace Zorth.Practice;

/// <summary>Describes a simulated bad network between client and server, the same in both directions. The same seed gives the same losses and delays.</summary>
public sealed record NetworkConditions
{
    /// <summary>The share of datagrams that are lost, from 0 to 1.</summary>
    public double Loss { get; init; }

    /// <summary>The share of datagrams that arrive after later ones.</summary>
    public double Reordering { get; init; }

    /// <summary>The share of datagrams that arrive twice.</summary>
    public double Duplication { get; init; }

    /// <summary>Seconds that every datagram takes to arrive.</summary>
    public double Delay { get; init; }

    public int Seed { get; init; } = 1;

    public bool IsPerfect => Loss <= 0 && Reordering <= 0 && Duplication <= 0 && Delay <= 0;

    /// <summary>Parses conditions as the command line gives them, each of which may be left out: "loss=0.2,delay=0.1,reordering=0.04,doubling=0.04,seed=7".</summary>
    public static NetworkConditions Parse(string text)
    {
        var conditions = new NetworkConditions();
        foreach (var part in text.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            var separator = part.IndexOf('=');
            if (separator < 0 || !double.TryParse(part[(separator + 1)..], NumberStyles.Float, CultureInfo.InvariantCulture, out var value) || value < 0)
                throw new FormatException($"\"{part}\" is no network condition");
            conditions = part[..separator] switch
            {
                "loss" => conditions with { Loss = value },
                "delay" => conditions with { Delay = value },
                "reordering" => conditions with { Reordering = value },
                "doubling" => conditions with { Duplication = value },
                "seed" => conditions with { Seed = (int)value },
                var name => throw new FormatException($"\"{name}\" is no network condition"),
            };
        }
        return conditions;
    }
}
