using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text;
using Kind = Zorth.Data.Group.Type;

namespace Zorth.Rules.Net;

/// <summary>
/// The 64-bit address of a group that messages go to: a single player, a guild, a room of the harbour, the private chat of two players. The upper 16 bits
/// are the type, the others the id. Private chats have 01 as the upper two bits, then the ids of both players with 31 bits each, the larger one first.
/// </summary>
public readonly struct GroupAddress : IEquatable<GroupAddress>, IComparable<GroupAddress>
{
    private const int IdBits = 48;
    private const int UserBits = 31;
    private const ulong IdMask = (1UL << IdBits) - 1;
    private const ulong PrivateBit = 1UL << 62;
    private const ulong TopBits = 3UL << 62;
    private const byte Blank = 0x20;

    /// <summary>Throws for an id that is out of range for the type. The id of a private chat isn't checked: it must be a pair as <see cref="MakePrivate"/> packs it.</summary>
    public GroupAddress(Kind type, ulong id)
    {
        Repr = type == Kind.Private ? id | PrivateBit : (ulong)(ushort)type << IdBits | id;
        if (type != Kind.Private && (id > IdMask || type == Kind.Client && id > uint.MaxValue))
            throw OutOfRange(this);
    }

    private GroupAddress(ulong repr) => Repr = repr;

    /// <summary>The address as messages carry it.</summary>
    public ulong Repr { get; }

    private bool IsPrivate => (Repr & TopBits) == PrivateBit;

    private Kind UpperBits => (Kind)(Repr >> IdBits);

    public Kind Type => IsPrivate ? Kind.Private : UpperBits;

    public ulong Id => IsPrivate ? Repr & ~TopBits : Repr & IdMask;

    private static ArgumentException OutOfRange(GroupAddress address) => new($"group address value out of range ({address})");

    public static GroupAddress FromRepr(ulong repr)
    {
        var address = new GroupAddress(repr);
        return address.UpperBits == Kind.Client && address.Id > uint.MaxValue ? throw OutOfRange(address) : address;
    }

    /// <summary>The address of the private chat of two players, in whatever order they are given.</summary>
    public static GroupAddress MakePrivate(uint uid0, uint uid1)
    {
        if (uid0 >> UserBits != 0 || uid1 >> UserBits != 0)
            throw new ArgumentException($"uid value out of range: {uid0}, {uid1}");
        if (uid0 == uid1)
            throw new ArgumentException($"trying to create private chat address with self for uid {uid0}");
        return new GroupAddress(PrivateBit | (ulong)Math.Max(uid0, uid1) << UserBits | Math.Min(uid0, uid1));
    }

    public static GroupAddress MakeLanguage(string lang, string region, int index) =>
        new(Kind.Language, PackLanguage(lang.ToLowerInvariant(), region.ToLowerInvariant()) | (ulong)(byte)index << 40);

    private static ulong PackLanguage(string lang, string region)
    {
        static ulong Letter(string text, int at) => at < text.Length ? (byte)text[at] : Blank;
        return Letter(lang, 0) << 32 | Letter(lang, 1) << 24 | Letter(lang, 2) << 16 | Letter(region, 0) << 8 | Letter(region, 1);
    }

    public static GroupAddress MakeLeague(int tier, int index) => new(Kind.League, (ulong)(byte)index << 24 | (byte)tier);

    public static GroupAddress MakeSystemTag(int cat, uint id) => new(Kind.SystemTag, (ulong)(ushort)cat << 32 | id);

    /// <summary>The ids of both players of a private chat, the lower one first.</summary>
    public (uint Left, uint Right) GetUserIdPair()
    {
        if (!IsPrivate && UpperBits != Kind.Private)
            throw new InvalidOperationException($"Invalid type ({UpperBits}), expected Private");
        const ulong user = (1UL << UserBits) - 1;
        return ((uint)(Repr & user), (uint)(Repr >> UserBits & user));
    }

    public (GroupAddress Left, GroupAddress Right) GetUserAddressPair()
    {
        var (left, right) = GetUserIdPair();
        return (new GroupAddress(Kind.Client, left), new GroupAddress(Kind.Client, right));
    }

    public uint GetUserId() => UpperBits == Kind.Client && Id <= uint.MaxValue ? (uint)Id : throw new InvalidOperationException($"Invalid user id ({this})");

    /// <summary>The player's id if this is the address of a single player, else null.</summary>
    public uint? GetUserIdIfUser() => UpperBits == Kind.Client ? GetUserId() : null;

    private string Letters(int first, int count)
    {
        var letters = new StringBuilder();
        for (var i = 0; i < count; i++)
        {
            if ((byte)(Repr >> first - 8 * i) is not Blank and var letter)
                letters.Append((char)letter);
        }
        return letters.ToString();
    }

    private string LanguageLetters => Type == Kind.Language ? Letters(32, 3) : throw new InvalidOperationException("cannot get language for non-language channel");

    /// <summary>The language of a language channel, such as "en-us", or "en" without a region.</summary>
    public string GetLanguage() => LanguageLetters + (Letters(8, 2) is { Length: > 0 } region ? "-" + region : "");

    /// <summary>The language of a language channel in two letters, also if its own code has three.</summary>
    public string GetShortLanguageCode() => LanguageLetters switch
    {
        "cmn" or "yue" => "zh",
        "tu" => "tr",
        var code => code[..Math.Min(2, code.Length)],
    };

    public override string ToString()
    {
        static string Number(ulong number) => number == 0 ? "" : $"#{number}";
        switch (Type)
        {
            case Kind.Private:
                var (left, right) = GetUserIdPair();
                return $"Private:{left}:{right}";
            case Kind.Language:
                return $"Language:{GetLanguage()}{Number(Id >> 40)}";
            case Kind.League:
                return $"League:{Id & 0xFF}{Number(Id >> 24 & 0xFF)}";
            case Kind.SystemTag:
                return Id == 0 ? "SystemTag:ChannelSettings" : $"SystemTag:{Id >> 32}:{(uint)Id}";
            case Kind.Null:
                return $"Null:{Id}";
            default:
                return Enum.IsDefined(Type) ? $"{Type}:{Id}" : ((ushort)Type).ToString(CultureInfo.InvariantCulture);
        }
    }

    /// <summary>Reads an address in the form of <see cref="ToString"/> or as a mere number. Returns false for other texts; throws if the numbers are out of range.</summary>
    public static bool TryParse(string text, out GroupAddress address)
    {
        address = default;
        var parts = text.Split(':', 2);
        if (parts.Length == 1)
        {
            var isNumber = ulong.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var repr);
            address = new GroupAddress(repr);
            return isNumber;
        }
        if (!Enum.TryParse<Kind>(parts[0], true, out var type) || type is < 0 or > Kind.SystemTag)
            return false;
        var rest = parts[1];
        if (type == Kind.Private)
        {
            var users = rest.Split(':', 2);
            if (users.Length < 2 || !uint.TryParse(users[0], NumberStyles.None, CultureInfo.InvariantCulture, out var uid0)
                || !uint.TryParse(users[1], NumberStyles.None, CultureInfo.InvariantCulture, out var uid1))
                return false;
            address = MakePrivate(uid0, uid1);
            return true;
        }
        if (ReadId(type, rest) is not { } id)
            return false;
        address = new GroupAddress(type, id);
        return true;
    }

    private static ulong? ReadId(Kind type, string text)
    {
        static bool IsWhole(string part, out int number) => int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out number);
        if (type == Kind.SystemTag)
        {
            if (text == "ChannelSettings")
                return 0;
            var parts = text.Split(':');
            return parts.Length == 2 && ushort.TryParse(parts[0], NumberStyles.None, CultureInfo.InvariantCulture, out var category)
                && uint.TryParse(parts[1], NumberStyles.None, CultureInfo.InvariantCulture, out var tag) ? (ulong)category << 32 | tag : null;
        }
        if (type is not (Kind.Language or Kind.League))
            return ulong.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out var plain) ? plain : null;
        var (name, index) = (text, 0);
        if (text.IndexOf('#') is >= 0 and var at)
        {
            if (!IsWhole(text[(at + 1)..], out index))
                return null;
            name = text[..at];
        }
        // Built without masking the numbers to their bits, so that too large ones are refused.
        if (type == Kind.League)
            return IsWhole(name, out var tier) ? (ulong)(long.CreateChecked(tier) | long.CreateChecked(index) << 24) : null;
        var codes = name.Split('-', 2);
        return PackLanguage(codes[0].Trim(), codes.Length > 1 ? codes[1].Trim() : "") | (ulong)((long)index << 40);
    }

    public bool Equals(GroupAddress other) => Repr == other.Repr;

    public override bool Equals([NotNullWhen(true)] object? obj) => obj is GroupAddress other && Equals(other);

    public override int GetHashCode() => (int)(uint)(Repr ^ Repr >> 32);

    public int CompareTo(GroupAddress other) => Repr.CompareTo(other.Repr);

    public static bool operator ==(GroupAddress a, GroupAddress b) => a.Equals(b);

    public static bool operator !=(GroupAddress a, GroupAddress b) => !a.Equals(b);
}
