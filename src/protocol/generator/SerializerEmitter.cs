using System.Collections.Generic;

namespace Zorth.Proto.Generator;

internal static class SerializerEmitter
{
    public static string EmitTypes(IEnumerable<TypeDef> types) => ClassEmitter.Header;
}
