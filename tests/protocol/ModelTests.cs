/*
 * Checks the message classes and the tables around them without encoding anything. Reflection goes
 * through all message types for their defaults and all opcodes for their types, while the presence
 * flags are tried on a few chosen fields. The tests share no state and can run in any order.
 */
using System.Collections;

namespace Zorth.Proto.Tests;

public class ModelTests
{
    [Fact]
    public void NewObjectsHaveTheirDefaults()
    {
        var defaults = new List<string>();
        foreach (var type in RandomMessages.Types)
        {
            var message = Activator.CreateInstance(type)!;
            foreach (var field in TextForm.Fields(type))
            {
                var value = field.GetValue(message);
                var flag = type.GetProperty(field.Name + "Specified");
                // A field without a flag gives null here, which passes like false. Only a flag
                // that is already set fails.
                Assert.NotEqual(true, flag?.GetValue(message));
                // The order of these branches matters. Lists are never null but empty, strings
                // with a flag read as empty text, and other references are null. What remains are
                // plain values, and those that differ from zero are collected as "type.field
                // value", with "Zorth." cut off.
                if (field.PropertyType.IsGenericType)
                    Assert.Empty((IList)value!);
                else if (flag != null && field.PropertyType == typeof(string))
                    Assert.Equal("", value);
                else if (!field.PropertyType.IsValueType)
                    Assert.Null(value);
                else if (!Activator.CreateInstance(field.PropertyType)!.Equals(value))
                    defaults.Add($"{type.FullName![6..]}.{field.Name} {value}");
            }
        }
        // Others may come; these hold.
        Assert.Superset(
            new HashSet<string>
            {
                "Data.ArenaRules.contrib_rounding TRUNC", "Data.ArenaRules.returnable_flag True", "Data.ArenaRules.seal_clubber_reward_reduction True",
                "Data.ObserveSearchParameters.preference LOW_INFAMY", "Data.OfferClientData.banner_mode VISIBLE", "Data.OfferClientData.popup_mode ONCE",
                "Data.OfferContentGroup.details_type STAT", "Login.Login.protocol_version V1", "Login.LoginInfo.protocol_version V1",
                "Proto.BattleHistory+Entry.result WIN", "Proto.FleetStateChange.remove_reason OFFLINE", "Proto.LobbyMember.state InvitePending",
                "Proto.RayResult.status RayHit", "Proto.SetNameResult.error TOO_SHORT", "Proto.UserNameAvailability.error TOO_SHORT"
            },
            defaults.ToHashSet());
    }

    [Fact]
    public void PresenceFlagsFollowAndSetTheValue()
    {
        // Setting the flag alone gives an empty text, which counts as present. Setting the text to
        // null takes the flag away again.
        var hello = new Hello { localeSpecified = true };
        Assert.Equal("", hello.locale);
        Assert.True(hello.localeSpecified);
        hello.locale = null;
        Assert.False(hello.localeSpecified);

        var state = new ArenaState { end_frame_id = 7 };
        Assert.True(state.end_frame_idSpecified);
        // Clearing the flag drops the 7, so setting it again begins at 0 and doesn't bring the old
        // value back.
        state.end_frame_idSpecified = false;
        state.end_frame_idSpecified = true;
        Assert.Equal(0u, state.end_frame_id);

        var rules = new Data.ArenaRules { returnable_flag = false };
        // Where the default is true, clearing the flag returns to true and not to false, and
        // setting it keeps that.
        rules.returnable_flagSpecified = false;
        Assert.True(rules.returnable_flag);
        rules.returnable_flagSpecified = true;
        Assert.True(rules.returnable_flag);

        // This flag can't be raised by itself: as long as no value is set, it stays false.
        var gained = new VisibilityGained { ship_phys_updateSpecified = true };
        Assert.False(gained.ship_phys_updateSpecified);
    }

    [Fact]
    public void OpcodesLeadToTheirMessagesAndBack()
    {
        var all = Opcodes.All.ToList();
        Assert.NotEmpty(all);
        // Three sources must agree: the table by type, the table by number and the constant nested
        // in the message class.
        Assert.All(all, m =>
        {
            Assert.Equal(m.Opcode, Opcodes.Of(m.Type));
            Assert.Equal(m.Type, Opcodes.TypeOf(m.Opcode));
            Assert.Equal(m.Opcode, (int)m.Type.GetNestedType("Opcode")!.GetField("OPCODE")!.GetRawConstantValue()!);
        });
        // Two numbers are written out, since the loop above would also pass if all sources had
        // changed together.
        Assert.Equal(typeof(Scenario.ShowTutorial), Opcodes.TypeOf(449));
        Assert.Equal(174, Opcodes.Of<DatabaseInfo>());
        // A type without an opcode gives -1, whether it is one of the protocol's or not. In the
        // other direction an unknown number, also a negative one, gives null.
        Assert.Equal(-1, Opcodes.Of<Vector3>());
        Assert.Equal(-1, Opcodes.Of(typeof(string)));
        Assert.Null(Opcodes.TypeOf(3 - 5));
        Assert.Null(Opcodes.TypeOf(10002));
    }

    [Fact]
    public void KeysFollowTheNames()
    {
        var types = Enumerable.Range(0, Serializer.TypeCount).Select(key => Serializer.TypeOf(key)!).ToList();
        // Keys are places in the list of names, sorted without regard to case and with nested
        // types written with a dot. A new type therefore moves the keys of all that sort after it.
        Assert.Equal(types.OrderBy(type => type.FullName!.Replace('+', '.'), StringComparer.OrdinalIgnoreCase), types);
        var serializer = new Serializer();
        Assert.Equal(Enumerable.Range(0, types.Count), types.Select(serializer.GetKeyImpl));
        // A list of a known message is not itself a known type.
        Assert.All([typeof(List<Item>), typeof(DayOfWeek)], other => Assert.Equal(-1, serializer.GetKeyImpl(other)));
    }
}
