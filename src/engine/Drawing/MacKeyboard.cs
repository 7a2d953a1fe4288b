using System.Runtime.InteropServices;

namespace Zorth.Engine;

/// <summary>The keyboard's layout on a Mac. It may be used on the main thread only: the system ends programs that ask for it on another.</summary>
internal sealed unsafe class MacKeyboard : IDisposable
{
    private const string Carbon = "/System/Library/Frameworks/Carbon.framework/Carbon";
    private const string CoreServices = "/System/Library/Frameworks/CoreServices.framework/CoreServices";
    private const string CoreFoundation = "/System/Library/Frameworks/CoreFoundation.framework/CoreFoundation";

    /// <summary>What an American keyboard has on its keys, in the order of the system's numbers for them.</summary>
    private const string AmericanKeys = "ASDFHGZXCV§BQWERYT123465=97-80]OU[IP\nLJ'K;\\,/NM";

    /// <summary>Asks for what is printed on a key, and not for accents that wait for a second key.</summary>
    private const ushort ActionDisplay = 3;
    private const uint NoDeadKeys = 1;

    private readonly nint m_source;
    private readonly delegate* unmanaged<nint, void> m_release;
    private readonly byte* m_layout;
    private readonly uint m_keyboardType;
    private readonly delegate* unmanaged<byte*, ushort, ushort, uint, uint, uint, uint*, nuint, nuint*, char*, int> m_translate;

    private MacKeyboard()
    {
        var (carbon, services, foundation) = (NativeLibrary.Load(Carbon), NativeLibrary.Load(CoreServices), NativeLibrary.Load(CoreFoundation));
        m_translate = (delegate* unmanaged<byte*, ushort, ushort, uint, uint, uint, uint*, nuint, nuint*, char*, int>)NativeLibrary.GetExport(services, "UCKeyTranslate");
        m_keyboardType = ((delegate* unmanaged<byte>)NativeLibrary.GetExport(carbon, "LMGetKbdType"))();
        m_release = (delegate* unmanaged<nint, void>)NativeLibrary.GetExport(foundation, "CFRelease");
        var getBytes = (delegate* unmanaged<nint, byte*>)NativeLibrary.GetExport(foundation, "CFDataGetBytePtr");
        var getProperty = (delegate* unmanaged<nint, nint, nint>)NativeLibrary.GetExport(carbon, "TISGetInputSourceProperty");
        var layoutProperty = *(nint*)NativeLibrary.GetExport(carbon, "kTISPropertyUnicodeKeyLayoutData");
        m_source = ((delegate* unmanaged<nint>)NativeLibrary.GetExport(carbon, "TISCopyCurrentKeyboardLayoutInputSource"))();
        // The data belongs to the source. Some sources have none.
        var data = m_source == 0 ? 0 : getProperty(m_source, layoutProperty);
        m_layout = data == 0 ? null : getBytes(data);
    }

    /// <summary>Null where the system can't be asked.</summary>
    public static MacKeyboard? Open()
    {
        try
        {
            return new MacKeyboard();
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            Log.Warning($"The letters on the keyboard aren't known: {e.Message}");
            return null;
        }
    }

    /// <summary>The character on the key that has this letter on an American keyboard; 0 if there is none or more than one.</summary>
    public char Find(char letter)
    {
        if (m_layout == null)
            return '\0';
        var text = stackalloc char[4];
        uint deadKeys = 0;
        nuint length = 0;
        var error = m_translate(m_layout, (ushort)AmericanKeys.IndexOf(letter), ActionDisplay, 0, m_keyboardType, NoDeadKeys, &deadKeys, 4, &length, text);
        return error == 0 && length == 1 ? text[0] : '\0';
    }

    public void Dispose()
    {
        if (m_source != 0)
            m_release(m_source);
    }
}
