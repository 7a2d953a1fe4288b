using System.Globalization;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using Zorth.Engine;

namespace Zorth.Practice;

/// <summary>When the game was played last, give or take some minutes; part of the account.</summary>
[Formerly("LastPlayed")]
public sealed class LastPlayedState
{
    public DateTimeOffset At;

    /// <summary>When premium ran, by the machine's clock at the time, the earliest first.</summary>
    public List<PremiumTime> Premium = [];
}
