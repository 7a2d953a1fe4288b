using System.Globalization;

namespace Zorth.Practice;

/// <summary>How bad the way between client and server is, each way alike. The same seed gives the same accidents.</summary>
public sealed record NetworkConditions
{
    /// <summary>Shares of datagrams that are lost, overtaken by later ones, or arrive twice: 0 to 1.</summary>
    public double Loss { get; init; }
    public double Reordering { get; init; }
    public double Doubling { get; init; }

    /// <summary>Seconds on the way.</summary>
    public double Delay { get; init; }

    public int Seed { get; init; } = 1;

    public bool IsPerfect => Loss <= 0 && Reordering <= 0 && Doubling <= 0 && Delay <= 0;

    /// <summary>Reads "loss=0.2,delay=0.1,reordering=0.04,doubling=0.04,seed=7".</summary>
    public static NetworkConditions Parse(string text)
    {
        var conditions = new NetworkConditions();
        foreach (var part in text.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            var at = part.IndexOf('=');
            if (at < 0 || !double.TryParse(part[(at + 1)..], NumberStyles.Float, CultureInfo.InvariantCulture, out var value) || value < 0)
                throw new FormatException($"\"{part}\" is no network condition");
            conditions = part[..at] switch
            {
                "loss" => conditions with { Loss = value },
                "delay" => conditions with { Delay = value },
                "reordering" => conditions with { Reordering = value },
                "doubling" => conditions with { Doubling = value },
                "seed" => conditions with { Seed = (int)value },
                var name => throw new FormatException($"\"{name}\" is no network condition"),
            };
        }
        return conditions;
    }
}
