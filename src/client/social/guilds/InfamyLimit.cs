using System.Globalization;
using Zorth.Client.Ui;
using Zorth.Engine;
using Zorth.Rules.Guilds;

namespace Zorth.Client.Social.Guilds;

/// <summary>A text field for the infamy that players need to join a guild; empty for none.</summary>
public sealed class InfamyLimit : Behaviour
{
    [Bound] private InputField m_field = null!;
    [Bound] private ToolTip m_error = null!;

    /// <summary>The number in the field; null if it isn't allowed.</summary>
    public uint? Value
    {
        get => GuildRules.ParseMinInfamy(m_field.Text);
        set => m_field.Text = value is > 0 ? value.Value.ToString(CultureInfo.InvariantCulture) : "";
    }

    protected override void OnCreate() => m_field.Filter = (_, _, letter) => char.IsAsciiDigit(letter) ? letter : '\0';

    protected override void OnEnable()
    {
        // As many digits as the largest value has.
        m_field.Limit = GuildRules.MaxInfamy.ToString(CultureInfo.InvariantCulture).Length;
        m_error.SetArguments(GuildRules.MinInfamy, GuildRules.MaxInfamy);
        Object.Active = GuildRules.HasInfamyLimit;
        ShowVerdict();
    }

    /// <summary>Shows an error if the number isn't allowed.</summary>
    public void ShowVerdict() => m_error.Object.Active = Value == null;
}
