using Zorth.Client.Ui;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Net;

namespace Zorth.Client.Social.Guilds;

/// <summary>Shows pictures of a guild, whose flag has a colour that depends on the guild's id, and who may join it.</summary>
public static class GuildLook
{
    private const int Flags = 8, FlagOfNewGuild = 4;

    /// <summary>The usual width of the island's picture, in pixels.</summary>
    private const int HallWidth = 480;

    private static readonly string[] s_largePictures = ["guild/wheel", "guild/keeper", "guild/stall", "guild/boat5", "guild/boat3", "people/flotilla2", "people/flotilla4"];

    private static readonly (int Flag, string Icon, string Text, Colour Colour)[] s_kinds =
    [
        ((int)Group.GroupFlags.GROUP_INVITEONLY, "lock", "MI_GUILD_TYPE_INVITE", Colour.Parse("#FF9880")),
        ((int)Group.GroupFlags.GROUP_BYREQUEST, "envelope", "MI_GUILD_TYPE_REQUEST", Colour.Parse("#FFD27A")),
        (0, "door-open", "MI_GUILD_TYPE_OPEN", Colour.Parse("#8CF2A4")),
    ];

    /// <summary>Shows who may join.</summary>
    public static void ShowKind(int flags, Image icon, TextLocalizer text)
    {
        var kind = s_kinds.First(kind => (flags & kind.Flag) == kind.Flag);
        UIUtils.SetSprite(icon, kind.Icon);
        text.TextID = kind.Text;
        icon.Colour = text.Text.Colour = kind.Colour;
    }

    private static uint FlagOf(ulong guild) => (uint)(GroupAddress.FromRepr(guild).Id % Flags) + 1;

    private static Sprite? HallOf(ulong? guild) => Sprite.Load($"guild/hall{(guild is { } own ? FlagOf(own) : FlagOfNewGuild)}");

    /// <summary>Shows the guild's island.</summary>
    public static void ShowHall(FlutteringPicture picture, ulong guild) => picture.Sprite = HallOf(guild);

    /// <summary>Begins to draw the large pictures of the guild's screens, which takes a moment, before they are opened.</summary>
    /// <param name="guild">Null if the player has none: then only the picture of a new guild is drawn.</param>
    public static void DrawAhead(ulong? guild)
    {
        HallOf(guild)?.Preload(HallWidth, HallWidth * 5 / 6);
        foreach (var name in guild == null ? [] : s_largePictures)
        {
            if (Sprite.Load(name) is { } sprite)
                sprite.Preload((int)(sprite.Size.X / 2), (int)(sprite.Size.Y / 2));
        }
    }

    /// <summary>Shows the guild's fort, for lists.</summary>
    public static void ShowFort(Image image, ulong guild) => UIUtils.SetSprite(image, $"guild/fort{FlagOf(guild)}");

    /// <summary>Shows the guild's boat, for the rivalry.</summary>
    public static void ShowBoat(Image image, ulong guild) => UIUtils.SetSprite(image, $"guild/boat{FlagOf(guild)}");
}
