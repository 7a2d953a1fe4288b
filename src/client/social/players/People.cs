using Zorth.Client.Accounts;

namespace Zorth.Client.Social.Players;

/// <summary>Opens players' profiles from other screens.</summary>
public static class People
{
    /// <param name="met">Where the local player has met them, in case of a report.</param>
    public static void Show(uint id, ReportContext? met = null)
    {
        if (Doors.Exists("player"))
            Doors.Open("player", (id, met));
    }
}
