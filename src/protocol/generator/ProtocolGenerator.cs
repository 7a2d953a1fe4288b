using System;
using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Text;

namespace Zorth.Proto.Generator;

/// <summary>
/// Turns the schema files into the message classes and the serializer. The texts are compared as a whole, so nothing
/// runs again while they stay the same.
/// </summary>
[Generator(LanguageNames.CSharp)]
public sealed class ProtocolGenerator : IIncrementalGenerator
{
    private static readonly DiagnosticDescriptor s_badSchema = new(
        "PROTO001", "Schema error", "{0}", "Schema", DiagnosticSeverity.Error, isEnabledByDefault: true);

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var files = context.AdditionalTextsProvider
            .Where(static file => file.Path.EndsWith(".proto", StringComparison.Ordinal))
            .Select(static (file, cancel) => new KeyValuePair<string, string>(file.Path, file.GetText(cancel)?.ToString() ?? ""))
            .Collect()
            .WithComparer(new SameFiles());
        context.RegisterSourceOutput(files, static (output, schema) => Emit(output, schema));
    }

    private static void Emit(SourceProductionContext output, ImmutableArray<KeyValuePair<string, string>> schema)
    {
        if (schema.Length == 0)
            return;
        try
        {
            var types = SchemaParser.Parse(schema);
            foreach (var package in types.GroupBy(t => t.Package))
                Add(output, package.Key + ".Messages.g.cs", ClassEmitter.Emit(package.Key, package));
            foreach (var package in types.GroupBy(t => t.Package))
                Add(output, package.Key + ".Serializer.g.cs", SerializerEmitter.EmitTypes(package));
            Add(output, "Dispatch.g.cs", DispatchEmitter.Emit(types));
        }
        catch (SchemaException e)
        {
            var start = new LinePosition(e.Line - 1, 0);
            output.ReportDiagnostic(Diagnostic.Create(
                s_badSchema, Location.Create(e.File, default, new LinePositionSpan(start, start)), e.Message));
        }
    }

    private static void Add(SourceProductionContext output, string name, string text) =>
        output.AddSource(name, SourceText.From(text, Encoding.UTF8));

    private sealed class SameFiles : IEqualityComparer<ImmutableArray<KeyValuePair<string, string>>>
    {
        public bool Equals(ImmutableArray<KeyValuePair<string, string>> x, ImmutableArray<KeyValuePair<string, string>> y) =>
            x.SequenceEqual(y);

        public int GetHashCode(ImmutableArray<KeyValuePair<string, string>> files) => files.Length;
    }
}
