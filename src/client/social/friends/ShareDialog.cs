using Zorth.Client.Platform;
using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Social.Friendships;

/// <summary>Lets the player share a picture: one button copies its text to the clipboard, another opens the folder with its file.</summary>
public sealed class ShareDialog : Dialog
{
    [Bound] private Label m_title = null!;
    [Bound] private Label m_text = null!;
    [Bound] private Picture m_picture = null!;
    [Bound] private SceneObject m_copiedAlert = null!;
    private string m_path = "";

    public static ShareDialog Create(string title, string text, string path)
    {
        var dialog = GetInstance<ShareDialog>(DialogAssets.Require(nameof(ShareDialog)));
        (dialog.m_title.Text, dialog.m_text.Text, dialog.m_path) = (title, text, path);
        dialog.Release();
        dialog.m_picture.Texture = Texture.FromFile(File.ReadAllBytes(path));
        return dialog;
    }

    public void Copy() => ClipboardTool.ExportString(m_text.Text, m_copiedAlert);

    public void ShowFile() => Device.FolderOpener(Path.GetDirectoryName(m_path)!);

    /// <summary>Frees the picture's memory.</summary>
    private void Release()
    {
        m_picture.Texture?.Dispose();
        m_picture.Texture = null;
    }

    protected override void OnDestroy() => Release();
}
