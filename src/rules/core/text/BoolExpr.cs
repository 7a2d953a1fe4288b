namespace Zorth;

/// <summary>
/// A boolean expression over names: "~" binds tightest, then "|", then "&amp;". It is evaluated against named truth values,
/// or against bit flags when it was read with a map from names to flags.
/// </summary>
public abstract partial class BoolExpr
{
    public abstract bool Evaluate(IReadOnlyDictionary<string, bool> env);

    public abstract bool Evaluate(ulong env);

    public sealed class Var : BoolExpr
    {
        public required string Name { get; set; }

        public ulong Flag { get; set; }

        public override bool Evaluate(IReadOnlyDictionary<string, bool> env) =>
            env.TryGetValue(Name, out var value) ? value : throw new KeyNotFoundException($"Variable \"{Name}\" not found in environment.");

        public override bool Evaluate(ulong env) => (env & Flag) != 0;

        public override string ToString() => Name;
    }

    public sealed class Not : BoolExpr
    {
        public required BoolExpr Inner { get; set; }

        public override bool Evaluate(IReadOnlyDictionary<string, bool> env) => !Inner.Evaluate(env);

        public override bool Evaluate(ulong env) => !Inner.Evaluate(env);

        public override string ToString() => "~" + Nest(Inner);
    }

    public sealed class And : BoolExpr
    {
        public required BoolExpr Left { get; set; }

        public required BoolExpr Right { get; set; }

        public override bool Evaluate(IReadOnlyDictionary<string, bool> env) => Left.Evaluate(env) && Right.Evaluate(env);

        public override bool Evaluate(ulong env) => Left.Evaluate(env) && Right.Evaluate(env);

        public override string ToString() => $"{Nest(Left)} & {Nest(Right)}";
    }

    public sealed class Or : BoolExpr
    {
        public required BoolExpr Left { get; set; }

        public required BoolExpr Right { get; set; }

        public override bool Evaluate(IReadOnlyDictionary<string, bool> env) => Left.Evaluate(env) || Right.Evaluate(env);

        public override bool Evaluate(ulong env) => Left.Evaluate(env) || Right.Evaluate(env);

        public override string ToString() => $"{Nest(Left)} | {Nest(Right)}";
    }

    /// <summary>Reads an expression. Returns null for a malformed text and logs the reason; throws for a name that the map lacks.</summary>
    public static BoolExpr? Parse(string str, IReadOnlyDictionary<string, ulong>? flagmap = null) => new Parser(str, flagmap).ParseAll();

    public static bool Eval(string str, IReadOnlyDictionary<string, bool> env) => Required(str, null).Evaluate(env);

    public static bool Eval(string str, ulong env, IReadOnlyDictionary<string, ulong> flagmap) => Required(str, flagmap).Evaluate(env);

    public static bool Eval<T>(string str, T env, IReadOnlyDictionary<string, ulong> flagmap) where T : struct, Enum =>
        Required(str, flagmap).Evaluate(Number(env));

    private static BoolExpr Required(string str, IReadOnlyDictionary<string, ulong>? flagmap) =>
        Parse(str, flagmap) ?? throw new FormatException("The text is no boolean expression");

    /// <summary>Makes the map for <see cref="Parse"/> from the names and values of an enumeration.</summary>
    public static Dictionary<string, ulong> MakeFlagMap<T>() where T : struct, Enum =>
        Enum.GetNames<T>().ToDictionary(name => name, name => Number(Enum.Parse<T>(name)));

    private static ulong Number<T>(T value) where T : struct, Enum =>
        value.GetTypeCode() == TypeCode.UInt64 ? Convert.ToUInt64(value) : unchecked((ulong)Convert.ToInt64(value));

    /// <summary>The text of an operand, in brackets unless it is a mere name.</summary>
    public static string Nest(BoolExpr e) => e is Var ? e.ToString()! : $"({e})";
}
