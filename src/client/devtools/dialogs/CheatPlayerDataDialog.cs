/*
 * Moves a player's inventory and resources out of and into the game as Base64 text. GetCurrentData
 * packs the client's present state into a message and encodes it, Read reverses that, and
 * ApplyData sends the decoded message to the server. The text field sits between them:
 * OnFitSelected fills it from the current state or a prepared fit, and copying and applying both
 * take what it holds at that moment.
 */
using System.IO.Compression;
using Zorth.Client.Accounts;
using Zorth.Client.Items;
using Zorth.Client.Net;
using Zorth.Client.Platform;
using Zorth.Client.Startup;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Proto;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Client.DevTools;

/// <summary>Shows the player's things and resources as one encoded text, which a developer can copy, and replaces them by those of another text.</summary>
public sealed class CheatPlayerDataDialog : Dialog
{
    /// <summary>
    /// The first byte of the decoded text; it tells Read whether the rest is gzip data or the bare
    /// message.
    /// </summary>
    private const byte Compressed = 1;

    [Bound] private DropDown m_fitDropdown = null!;
    [Bound] private ControlGroup m_fitCanvasGroup = null!;
    [Bound] private ControlGroup m_replaceButton = null!;
    [Bound] private InputField m_inputField = null!;
    [Bound] private SceneObject? m_copySucceededAlert;

    public static CheatPlayerDataDialog Create() => GetInstance<CheatPlayerDataDialog>(DialogAssets.Require(nameof(CheatPlayerDataDialog)));

    protected override void OnStart()
    {
        m_fitDropdown.ClearOptions();
        m_fitDropdown.Add("Current", SceneAssets.Get<Sprite>("ui/checkmark"));
        m_fitDropdown.Add(StaticData.DevFits.Select(fit => new DropDown.Option(fit.Name ?? "", SceneAssets.GetOrDefault<Sprite>("ship-icons-large/" + fit.Icon))));
        UIUtils.SetInteractable(m_fitCanvasGroup, ServerEnvironment.Name != "live");
        UIUtils.SetInteractable(m_replaceButton, ServerEnvironment.Name != "live");
    }

    protected override void OnEnable()
    {
        m_fitDropdown.Value = 0;
        OnFitSelected(0);
    }

    /// <summary>
    /// Entry 0 is the current state, so the prepared fits are shifted by one: entry 1 takes element
    /// 0 of DevFits.
    /// </summary>
    public void OnFitSelected(int fit) => m_inputField.Text = fit == 0 ? GetCurrentData(true) : StaticData.DevFits.ElementAt(fit - 1).Data ?? "";

    public static string GetCurrentData(bool compress)
    {
        var inventory = new DebugSetInventory { everything = true, inventory_size = (uint)(InventoryController.Instance?.Size ?? 0) };
        foreach (var thing in (InventoryController.Instance?.Items.Values ?? Enumerable.Empty<InventoryItemBase>()).OrderByDescending(thing => thing.Context).ThenBy(thing => thing.Index))
        {
            var item = new Item { context = thing.Context, index = thing.Index, type = thing.TypeID };
            if (thing is InventoryItem { Perks: var perks, TotalXP: var xp })
            {
                item.xp = (uint)xp;
                item.perks.AddRange(perks);
            }
            else if (thing is InventoryPiece piece)
            {
                // The size of a stack travels in the xp field, which holds the experience for an
                // item.
                item.xp = (uint)piece.StackSize;
            }
            inventory.items.Add(item);
        }
        var data = new DebugCheatPlayerData { inventory = inventory };
        data.resources.AddRange(ZorthResources.Resources.Select(pair => new DebugCheatResource { resource = (uint)pair.Key, balance = (uint)pair.Value }));

        using var all = new MemoryStream();
        all.WriteByte(compress ? Compressed : (byte)0);
        // The last argument keeps the memory stream open when the gzip stream closes; without
        // compression, body is the memory stream itself.
        using (var body = compress ? new GZipStream(all, CompressionLevel.Optimal, true) : (Stream)all)
        {
            body.Write(Serializer.ToBytes(data));
            body.Flush();
            if (!compress)
                return Convert.ToBase64String(all.ToArray());
        }
        // Read after the using block, because closing the gzip stream writes its last data; any
        // sooner, the text would be cut short.
        return Convert.ToBase64String(all.ToArray());
    }

    /// <summary>Decodes a text of <see cref="GetCurrentData"/>. Throws if it isn't one.</summary>
    public static DebugCheatPlayerData Read(string text)
    {
        var all = Convert.FromBase64String(text.Trim());
        // A first byte other than 1 counts as uncompressed. An empty text also comes here and
        // throws at the slice.
        if (all is not [Compressed, ..])
            return Serializer.Parse<DebugCheatPlayerData>(all[1..]);
        using var body = new GZipStream(new MemoryStream(all, 1, all.Length - 1), CompressionMode.Decompress);
        using var plain = new MemoryStream();
        body.CopyTo(plain);
        return Serializer.Parse<DebugCheatPlayerData>(plain.ToArray());
    }

    public void ApplyData()
    {
        // A text that can't be decoded throws before anything is sent, and the dialog isn't
        // closed.
        RealtimeConnection.Send(Read(m_inputField.Text));
        Pop();
    }

    public void CopyDataToClipboard() => ClipboardTool.ExportString(m_inputField.Text, m_copySucceededAlert);
}
