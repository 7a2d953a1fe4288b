using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Guilds;

/// <summary>How guilds are told apart at a glance: who may join, and the colour of the flag.</summary>
public static class GuildLook
{
    private const int Flags = 8, FlagToRaise = 4;

    /// <summary>In pixels, on a usual screen.</summary>
    private const int HallWidth = 480;

    private static readonly string[] s_soonSeen = ["guild/wheel", "guild/keeper", "guild/stall", "guild/boat5", "guild/boat3", "people/flotilla2", "people/flotilla4"];

    private static readonly (int Flag, string Icon, string Text, Colour Colour)[] s_kinds =
    [
        ((int)Group.GroupFlags.GROUP_INVITEONLY, "lock", "MI_GUILD_TYPE_INVITE", Colour.Parse("#FF9880")),
        ((int)Group.GroupFlags.GROUP_BYREQUEST, "envelope", "MI_GUILD_TYPE_REQUEST", Colour.Parse("#FFD27A")),
        (0, "door-open", "MI_GUILD_TYPE_OPEN", Colour.Parse("#8CF2A4")),
    ];

    /// <summary>Shows how one gets in.</summary>
    public static void ShowKind(int flags, Image icon, TextLocalizer text)
    {
        var kind = s_kinds.First(kind => (flags & kind.Flag) == kind.Flag);
        UIUtils.SetSprite(icon, kind.Icon);
        text.TextID = kind.Text;
        icon.Colour = text.Text.Colour = kind.Colour;
    }

    private static uint FlagOf(ulong guild) => (uint)(GroupAddress.FromRepr(guild).Id % Flags) + 1;

    private static Sprite? HallOf(ulong? guild) => Sprite.Load($"guild/hall{(guild is { } own ? FlagOf(own) : FlagToRaise)}");

    /// <summary>The guild's island.</summary>
    public static void ShowHall(FlutteringPicture picture, ulong guild) => picture.Sprite = HallOf(guild);

    /// <summary>Large pictures take a moment to paint, so they are begun before anybody looks.</summary>
    /// <param name="guild">Null without one: then only the island that can be founded is soon seen.</param>
    public static void Foresee(ulong? guild)
    {
        HallOf(guild)?.Foresee(HallWidth, HallWidth * 5 / 6);
        foreach (var name in guild == null ? [] : s_soonSeen)
        {
            if (Sprite.Load(name) is { } sprite)
                sprite.Foresee((int)(sprite.Size.X / 2), (int)(sprite.Size.Y / 2));
        }
    }

    /// <summary>Its fort, for lists.</summary>
    public static void ShowFort(Image image, ulong guild) => UIUtils.SetSprite(image, $"guild/fort{FlagOf(guild)}");

    /// <summary>Its boat in the rivalry.</summary>
    public static void ShowBoat(Image image, ulong guild) => UIUtils.SetSprite(image, $"guild/boat{FlagOf(guild)}");
}
