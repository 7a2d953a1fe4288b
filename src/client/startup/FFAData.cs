using System.Globalization;

namespace Zorth.Client.Startup;

/// <summary>On which days of the week everyone may fight for himself; 0 is Sunday.</summary>
public sealed class FFAData
{
    public bool Enabled { get; private set; }

    public List<int> DaysOfWeek { get; } = [];

    /// <summary>Reads days parted by commas; what is no day is passed over.</summary>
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
