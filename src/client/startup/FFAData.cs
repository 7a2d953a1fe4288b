using System.Globalization;

namespace Zorth.Client.Startup;

/// <summary>The days of the week on which there are free-for-all battles; 0 is Sunday.</summary>
public sealed class FFAData
{
    public bool Enabled { get; private set; }

    public List<int> DaysOfWeek { get; } = [];

    /// <summary>Reads the numbers of the days, separated by commas. Anything else is ignored.</summary>
    public void Read(string text)
    {
        foreach (var part in text.Split(','))
        {
            if (int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out var day) && day is >= 0 and <= 6 && !DaysOfWeek.Contains(day))
                DaysOfWeek.Add(day);
        }
        Enabled = text.Length > 0 && DaysOfWeek.Count > 0;
    }
}
