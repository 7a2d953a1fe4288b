using Zorth.Client.Items;
using Zorth.Data;
using Zorth.Engine;
using Zorth.Rules.Items;
using Zorth.Rules.Tables;

namespace Zorth.Practice.Tests;

/// <summary>Everything aboard does what it says.</summary>
public sealed class KeptPromisesTests
{
    private readonly DataFiles m_files = new(Content.Root);

    public KeptPromisesTests() => StaticData.Load(m_files.GetText);

    private static IEnumerable<ItemRow> Things => StaticData.Items.Where(row => row.Type is ItemType.Type.SKILL or ItemType.Type.STAT);

    /// <summary>The figure in a thing's dialog is what the battle does: at the first and the last level of each stage, and with each perk that it takes.</summary>
    [Fact]
    public void WhatIsToldIsWhatIsDone()
    {
        var (ground, stat, wrong) = (new ProvingGround(m_files), SceneObject.Create("Stat").AddComponent<Stat>(), new List<string>());
        foreach (var row in Things)
        {
            // Perks work alike on all of a family: the best of it will do.
            var perks = row.Rarity == 5 && row.IDText == row.ValueGroupMaxItem ? StaticData.PerkItems.Where(perk => row.HasPlaceFor(perk, [])) : [];
            foreach (var level in new[] { 1, int.MaxValue })
            {
                var bare = InventoryItem.AtLevel(row, level, 0);
                var plain = Check(bare, "");
                foreach (var perk in perks)
                {
                    if (Check(bare.CopyWith(row.ID, perks: [perk.ID]), " with " + perk.IDText).SequenceEqual(plain))
                        wrong.Add($"{row.IDText}, level {bare.Level}: {perk.IDText} does nothing");
                }
            }
        }
        Assert.True(wrong.Count == 0, $"{wrong.Count} promises aren't kept:\n{string.Join('\n', wrong.Take(40))}");

        List<float?> Check(InventoryItem item, string with)
        {
            var done = new List<float?>();
            foreach (var type in ItemFigures.GetShownStats(item))
            {
                stat.Prepare(item, type);
                var measured = ground.Measure(item, type);
                if (measured is not var (value, slack))
                    wrong.Add($"{item.ItemData.IDText} tells of {type} ({item.ItemData.ValueName}), which nothing measures");
                else if (!(MathF.Abs(value - stat.FinalValue) <= slack))
                    wrong.Add($"{item.ItemData.IDText}, level {item.Level}{with}: {type} is told as {stat.FinalValue}, the battle does {value}");
                done.Add(measured?.Value);
            }
            return done;
        }
    }

    /// <summary>A place for a perk opens only where one fits.</summary>
    [Fact]
    public void EveryPlaceForAPerkCanBeFilled()
    {
        var all = StaticData.PerkItems.Select(perk => perk.ID).ToList();
        Assert.Empty(Things.Where(row => row.SelectFittingPerks(all).Count != row.PerkSlots).Select(row => row.IDText));
    }
}
