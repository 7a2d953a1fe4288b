using Zorth.Client.Ui;
using Zorth.Engine;

namespace Zorth.Client.Meta.Options;

/// <summary>Shows the authors and licences of all that the game contains. The text is the file NOTICE.</summary>
public sealed class CreditsDialog : Dialog
{
    private const string Heading = "# ";

    [Bound] private Label m_heading = null!;
    [Bound] private Label m_paragraph = null!;

    private static string NoticeFile => Path.Combine(Content.Root, "..", "NOTICE");

    [Door("credits")]
    private static void Open() => GetInstance<CreditsDialog>(DialogAssets.Require(nameof(CreditsDialog))).Show();

    protected override void OnStart()
    {
        var paragraphs = File.Exists(NoticeFile) ? Content.ReadTextFile(NoticeFile).Split("\n\n", StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries) : [];
        foreach (var paragraph in paragraphs)
        {
            var isHeading = paragraph.StartsWith(Heading, StringComparison.Ordinal);
            var made = (isHeading ? m_heading : m_paragraph).Object.Copy(m_paragraph.Object.Parent).Require<Label>();
            made.Text = isHeading ? paragraph[Heading.Length..] : paragraph;
            // Only paragraphs with links are read as markup, because licences contain angle brackets, too.
            if (paragraph.Contains("<link=", StringComparison.Ordinal))
            {
                made.Rich = true;
                made.Object.AddComponent<CreditsLinkOpener>();
            }
            made.Object.Active = true;
        }
    }
}
