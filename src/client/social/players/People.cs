using Zorth.Meta;
using Zorth.UI;

namespace Zorth.Social;

/// <summary>Leads to a captain's card from wherever a name stands.</summary>
public static class People
{
    public static void Show(uint id, ReportContext? met = null)
    {
        if (Doors.Exists("player"))
            Doors.Open("player", (id, met));
    }
}
