/*
 * Checks the direction of dependencies between the folders of src, from the compiled assemblies
 * and their symbols. The test first lets FindFolders map outermost types to their folders, read
 * from the portable .pdb beside each module. For each of those types UsedBy then collects what its
 * declarations and method bodies name, and Parts unfolds arrays and generics into outermost types,
 * the same keys that the map has. FindWrongArrow compares the two folders at the first part where
 * they differ and looks up the order of the rooms there in s_orders.
 */
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Zorth.Scenes;

/// <summary>A folder of src uses what stands below it, never what stands above or beside it: so there are no circles.</summary>
public sealed class HouseTests
{
    /// <summary>The rooms of each folder from top to bottom, with a space between those beside each other. Who isn't named stands on top, beside the others there.</summary>
    private static readonly Dictionary<string, string> s_orders = new()
    {
        [""] = "practice client > rules > protocol > engine",
        ["client"] = "devtools > meta > social > adverts > startup > links > battle > items > ui > account > audio net > platform > core",
        ["client/account"] = "events > quests > reminders",
        ["client/battle"] = "tutorials > hud > effects sound > combat > sim",
        ["client/battle/combat"] = "commands > aiming > skills > cameras looks > match",
        ["client/battle/hud"] = "map > flags match > choice > controls > weapons > indicators > buffs health feeds",
        ["client/battle/sim"] = "hulls buffs > ships > looks water > map",
        ["client/core"] = "text > events",
        ["client/items"] = "rewards quests > dialogs > moments stats > boxes skins > icons",
        ["client/meta/shop"] = "store",
        ["client/social"] = "profiles > chat > guilds > players > fleets > friends",
        ["client/social/chat"] = "windows > entries",
        ["client/social/guilds"] = "members > pages",
        ["client/ui"] = "locks todo > dialogs > screen bars effects > labels",
        ["engine"] = "Loop > World Animation Sound > Templates > Ui > Maps Text > Drawing > Input Models Scenes > Platform Values",
        ["engine/Ui"] = "Controls > Events Sprites > Layouts",
        ["game"] = "modes > show",
        ["practice"] = "login > features network > battle > world > account",
        ["practice/features"] = "hub > tutorials > battles > calendar crew social > events > quests > items > account",
        ["practice/battle"] = "bots replays > match > ships",
        ["rules"] = "motion tables > walls waves > core",
    };

    /// <summary>A tap on an icon opens the thing's dialog, and dialogs show icons.</summary>
    private const string OnPurpose = "src/client/items: icons > dialogs";

    /// <summary>Says which files a type without methods is written in.</summary>
    private static readonly Guid s_typeDocuments = new("932E74BC-DBA9-4478-8D46-0F32A7BAB3D3");

    [Fact]
    public void EveryArrowBetweenFoldersPointsDown()
    {
        var folders = new Dictionary<Type, string>();
        // Assemblies share one map, so an arrow from one into another is checked as well.
        foreach (var name in (string[])["Zorth.Engine", "Zorth.Proto", "Zorth.Rules", "Zorth.Client", "Zorth.Practice", "gullwake"])
            FindFolders(Assembly.Load(name).ManifestModule, folders);
        // Without symbols the map would stay nearly empty and the loop below would pass with
        // nothing checked.
        Assert.True(folders.Count > 1000, $"The symbols name the files of {folders.Count} types only");
        // Keyed by arrow, so TryAdd keeps the first pair of types as the example for it, and the
        // ordinal order keeps the report steady.
        var wrong = new SortedDictionary<string, string>(StringComparer.Ordinal);
        foreach (var (user, from) in folders)
        {
            foreach (var used in UsedBy(user).SelectMany(Parts).Distinct())
            {
                // A type that isn't in the map, such as one of the platform, has no folder and is
                // skipped.
                if (folders.TryGetValue(used, out var to) && FindWrongArrow(from, to) is { } arrow && arrow != OnPurpose)
                    wrong.TryAdd(arrow, $"{arrow}: {user.Name} uses {used.Name}");
            }
        }
        Assert.True(wrong.Count == 0, "These folders use what stands above or beside them:\n" + string.Join('\n', wrong.Values));
    }

    /// <summary>
    /// Gives null for an allowed arrow, otherwise a text in the same form as OnPurpose, which the
    /// test compares with it.
    /// </summary>
    private static string? FindWrongArrow(string from, string to)
    {
        var (user, used) = (from.Split('/'), to.Split('/'));
        // Counts the leading parts that both share. From "client/battle/hud" to
        // "client/battle/sim/map" that is 2, so the folder is "client/battle", and "hud" at place
        // 1 may use "sim" at place 4.
        var depth = user.Zip(used).TakeWhile(pair => pair.First == pair.Second).Count();
        // A folder's own files may know its rooms, and the other way round.
        if (depth == user.Length || depth == used.Length)
            return null;
        var folder = string.Join('/', user[..depth]);
        // A folder without an entry gets one empty layer. Its rooms then all have place -1, so any
        // arrow between them is wrong.
        var order = s_orders.GetValueOrDefault(folder, "").Split(" > ").ToList();
        // A room that isn't named gets -1 from FindIndex, which is above place 0. It may use the
        // named ones, and they may not use it.
        int Place(string room) => order.FindIndex(layer => layer.Split(' ').Contains(room));
        // The comparison is strict because an equal place means beside: "flags" and "match" in the
        // hud are both at 1 and may not use each other.
        return Place(user[depth]) < Place(used[depth]) ? null : $"src/{folder}: {user[depth]} > {used[depth]}";
    }

    /// <summary>
    /// Needs the .pdb under the module's name in the same directory; opening it throws if it isn't
    /// there.
    /// </summary>
    private static void FindFolders(Module module, Dictionary<Type, string> folders)
    {
        using var provider = MetadataReaderProvider.FromPortablePdbStream(File.OpenRead(Path.ChangeExtension(module.FullyQualifiedName, ".pdb")));
        var symbols = provider.GetMetadataReader();
        // Nested types are filed under their outermost one. If a type is met in several files, the
        // last one taken decides its folder.
        void Take(Type? type, DocumentHandle file)
        {
            var path = symbols.GetString(symbols.GetDocument(file).Name).Replace('\\', '/');
            // "/src/" has 5 characters, so a path without it gives -1 + 5 = 4 and fails the check
            // below. In "/w/src/client/ui/A.cs" it is found at 2, and the range from 7 to the last
            // slash is "client/ui".
            var start = path.LastIndexOf("/src/", StringComparison.Ordinal) + 5;
            if (start >= 5 && !path.Contains("/obj/"))
                folders[Outermost(type!)] = path[start..path.LastIndexOf('/')];
        }

        // Methods without a document of their own, such as abstract ones, have nothing to tell
        // about a folder.
        foreach (var method in symbols.MethodDebugInformation.Where(method => !symbols.GetMethodDebugInformation(method).Document.IsNil))
            Take(module.ResolveMethod(MetadataTokens.GetToken(method.ToDefinitionHandle()))!.DeclaringType, symbols.GetMethodDebugInformation(method).Document);
        // Types without methods would be missed above, enums for example. Their note holds row
        // numbers of documents as compressed integers, of which the first is read.
        foreach (var note in symbols.CustomDebugInformation.Select(symbols.GetCustomDebugInformation).Where(note => symbols.GetGuid(note.Kind) == s_typeDocuments))
            Take(module.ResolveType(MetadataTokens.GetToken(note.Parent)), MetadataTokens.DocumentHandle(symbols.GetBlobReader(note.Value).ReadCompressedInteger()));
    }

    private static Type Outermost(Type type) => type.DeclaringType is { } outer ? Outermost(outer) : type;

    /// <summary>The types that a used one is written with.</summary>
    private static IEnumerable<Type> Parts(Type type) => type.HasElementType ? Parts(type.GetElementType()!)
        : type.IsGenericParameter ? [] : type.GetGenericArguments().SelectMany(Parts).Append(Outermost(type.IsGenericType ? type.GetGenericTypeDefinition() : type));

    /// <summary>
    /// Gives types as they are written, with arrays, generics and repeats; the caller unfolds them.
    /// Nested types are walked here because the map holds outermost ones only, so what they use
    /// counts for the type around them.
    /// </summary>
    private static IEnumerable<Type> UsedBy(Type type)
    {
        var methods = CompiledCode.MethodsOf(type).ToList();
        return [.. type.GetInterfaces(), .. type.BaseType is { } parent ? [parent] : Type.EmptyTypes, .. type.GetFields(CompiledCode.Declared).Select(field => field.FieldType),
            .. methods.OfType<MethodInfo>().Select(method => method.ReturnType), .. methods.SelectMany(method => method.GetParameters()).Select(parameter => parameter.ParameterType),
            .. methods.SelectMany(NamedInBody), .. type.GetNestedTypes(CompiledCode.Declared).SelectMany(UsedBy)];
    }

    /// <summary>
    /// Adds what signatures don't show: the types that a body names, and the homes of the members
    /// it calls or reads.
    /// </summary>
    private static IEnumerable<Type> NamedInBody(MethodBase method)
    {
        foreach (var (_, named) in CompiledCode.NamedIn(method))
        {
            // The test for a type comes first, so a nested type is given itself and not merely as
            // a member of its outer one.
            if ((named as Type ?? named.DeclaringType) is { } home)
                yield return home;
            // For a call like Find<Label>() the home is the type that declares Find; Label appears
            // only among the type arguments.
            foreach (var argument in named is MethodInfo { IsGenericMethod: true } generic ? generic.GetGenericArguments() : [])
                yield return argument;
        }
    }
}
