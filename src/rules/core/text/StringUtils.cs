using System.Globalization;

namespace Zorth;

/// <summary>Numbers, dates and durations as the screens show them.</summary>
public static class StringUtils
{
    private static readonly NumberFormatInfo s_nfi = MakeFormat();
    private static readonly string[] s_durationFormats = ["DURATION_DAY", "DURATION_HOUR", "DURATION_MIN", "DURATION_SEC"];

    /// <summary>Returns the text with an id in the chosen language; set by the localization.</summary>
    public static Func<string, string> Localize { get; set; } = id => id;

    /// <summary>The number format of the chosen language: its decimal sign, and whether a space stands before percent and currency signs.</summary>
    public static CultureInfo Culture { get; private set; } = CultureInfo.InvariantCulture;

    /// <summary>Sets <see cref="Culture"/> to the number format of a language; an unknown language gets the English one.</summary>
    public static void UseNumbersOf(string language)
    {
        var culture = (CultureInfo)CultureInfo.InvariantCulture.Clone();
        try
        {
            var (own, numbers) = (CultureInfo.GetCultureInfo(language).NumberFormat, culture.NumberFormat);
            numbers.NumberDecimalSeparator = numbers.CurrencyDecimalSeparator = own.NumberDecimalSeparator;
            numbers.CurrencyPositivePattern = own.CurrencyPositivePattern;
            const int WithSpace = 0;
            if (own.PercentPositivePattern == WithSpace)
                numbers.PercentSymbol = "\u202f%";
        }
        catch (CultureNotFoundException) { }
        culture.NumberFormat.CurrencySymbol = "€";
        Culture = culture;
        Array.Clear(s_tenths);
    }

    public static string Euros(decimal price) => price.ToString("C", Culture);

    private static NumberFormatInfo MakeFormat()
    {
        var format = (NumberFormatInfo)CultureInfo.InvariantCulture.NumberFormat.Clone();
        format.NumberGroupSeparator = "\u2009";
        return format;
    }

    /// <summary>Groups of three digits parted by thin spaces, from 10000 on.</summary>
    public static string ToStringWithThousandSeparators(long n) =>
        n >= 10000 ? n.ToString("#,#", s_nfi) : n.ToString(CultureInfo.InvariantCulture);

    public static string ToStringWithThousandSeparators(ulong n) =>
        n >= 10000 ? n.ToString("#,#", s_nfi) : n.ToString(CultureInfo.InvariantCulture);

    /// <summary>The Roman numeral of a league tier, 1 to 4; logs an error for other numbers.</summary>
    public static string ToRomanNumeral(uint n)
    {
        switch (n)
        {
            case 1: return "I";
            case 2: return "II";
            case 3: return "III";
            case 4: return "IV";
            default:
                Engine.Log.Error($"Roman numeral not implemented for {n}");
                return "V";
        }
    }

    public static string FormatInfamy(uint? infamy) => infamy?.ToString(CultureInfo.InvariantCulture) ?? "-";

    public static string FormatInfamy(uint infamy, bool infamySpecified) => FormatInfamy(infamySpecified ? infamy : null);

    private static readonly string[] s_tenths = new string[1000];

    /// <summary>A number cut after its first decimal; ">100" from 100 on. The texts are kept, since this runs in every frame.</summary>
    public static string FloatToStringOneDecimal(float value)
    {
        if (value >= 100)
            return ">100";
        var tenths = Math.Max((int)(value * 10), 0);
        return s_tenths[tenths] ??= (tenths / 10f).ToString("0.0", Culture);
    }

    public static string FormatDateTime(DateTime dateTime) => dateTime.ToString("dd-MM-yyyy HH:mm", CultureInfo.InvariantCulture);

    /// <summary>A duration in its largest unit that isn't zero, such as days, followed by the next smaller unit if that isn't zero or if it is a running timer.</summary>
    public static string DurationToString(int seconds, int fontSize, bool isTimer)
    {
        ReadOnlySpan<int> parts = [seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60];
        var unit = parts.IndexOfAnyExcept(0);
        if (unit < 0)
            unit = 3;
        var text = Part(unit, parts[unit]);
        return unit < 3 && (isTimer || parts[unit + 1] != 0) ? $"{text} {Part(unit + 1, parts[unit + 1])}" : text;

        string Part(int unit, int value) => string.Format(CultureInfo.InvariantCulture, Localize(s_durationFormats[unit]), value, fontSize);
    }
}
