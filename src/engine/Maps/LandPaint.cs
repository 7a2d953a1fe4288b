namespace Zorth.Engine;

/// <summary>The colours of a map's land, found by the name in its map file: two for rock, one for grass and one for the grass's edge.</summary>
internal sealed record LandPaint(ModelPaint[] Rocks, ModelPaint Grass, ModelPaint Rim)
{
    public const string Usual = "sand";

    private static readonly Dictionary<string, LandPaint> s_all = new()
    {
        [Usual] = Make("#F6CF9C", "#E2A878", "#94DB4E", "#5FBE48"),
        ["red"] = Make("#F2A06C", "#D8764E", "#B4D84E", "#7FB544"),
        ["chalk"] = Make("#FFF4E0", "#EBD9BE", "#86DA5C", "#4DB454"),
        ["slate"] = Make("#D6D0DE", "#B3ADC8", "#86D46A", "#4CA860"),
    };

    public static IEnumerable<string> Names => s_all.Keys;

    public static LandPaint Named(string stone) => s_all[stone];

    public static ModelPaint Paint(string hex) => new(ModelScope.Rgb(hex)!.Value, false);

    private static LandPaint Make(string light, string dark, string grass, string rim) => new([Paint(light), Paint(dark)], Paint(grass), Paint(rim));
}
