using Zorth.Client.Accounts;

namespace Zorth.Client.Social.Players;

/// <summary>Leads to a captain's card from wherever a name stands.</summary>
public static class People
{
    public static void Show(uint id, ReportContext? met = null)
    {
        if (Doors.Exists("player"))
            Doors.Open("player", (id, met));
    }
}
