using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Shots;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

/// <summary>
/// Carries out the player's orders in battle: firing, choosing weapons and ships, calls to mates. Each is checked, and the client is corrected
/// if it was too early or impossible.
/// </summary>
public sealed class Combat : Feature
{
    /// <summary>Frames by which the client's count of a cooldown may be ahead of ours.</summary>
    private const int CooldownSlack = 3;

    /// <summary>Most frames that an order may have been under way.</summary>
    private const int OldestOrder = 30;

    /// <summary>Largest distance from the ship's middle to the muzzle, with what the two ends' states may lie apart.</summary>
    private const float MuzzleReach = 2.5f;

    /// <summary>Greatest height of a gun above the water, also where a wave lifts the ship.</summary>
    internal const float MaxMuzzleHeight = 1.2f;

    private MatchMap? Battle => Session.Map as MatchMap;

    protected internal override void Start()
    {
        On<ItemActivate>(Activate);
        On<ItemRelease>(Release);
        On<SelectedWeapon>(Select);
        On<Emote>(AnswerCall);
        On<ActiveShip>(message => (Battle as BattleMap)?.ChooseShip(message.index));
        On<DebugKill>(message =>
        {
            if (Battle?.Match.Fighters.FirstOrDefault(fighter => fighter.Ship?.Id == message.ship_id) is { } fighter)
                Battle.Match.Damage(fighter, null, null, message.damageSpecified ? message.damage : fighter.MaxHealth * 10);
        });
    }

    private void Activate(ItemActivate message)
    {
        if (Battle is not { Match: { } match, Player: { } me } || me.Skills.ElementAtOrDefault((int)message.skill_index) is not { } skill)
            return;
        uint? number = message.userdataSpecified ? message.userdata : null;
        if (me.IsStunned)
        {
            var refused = new ActivationRejectedByStun();
            if (number is { } userdata)
                refused.userdata = userdata;
            Send(refused);
            return;
        }
        var frame = Math.Clamp(message.timestamp, match.Frame - Math.Min(match.Frame, OldestOrder), match.Frame);
        if (!match.IsFighting || !me.IsAfloat || frame + CooldownSlack < match.ReadyAt(me, skill) || skill is { ClipSize: not null, ClipLeft: 0 }
            || !TryGetShot(match, me, skill, frame, message.position, message.velocity, message.gravity, out var position, out var velocity, out var gravity))
        {
            SendCooldown(match, me, skill);
            return;
        }
        var angles = message.angles.Count == skill.Count && message.angles.TrueForAll(a => MathF.Abs(a) <= (skill.Row.AimingSpread ?? 0) * MathF.PI / 180) ? message.angles.ToList() : [];
        match.Activate(me, skill, frame, position, velocity, gravity, angles, number);
    }

    /// <summary>Checks that a shot begins at the ship and flies as the skill's shots do, and returns the values to fire it with.</summary>
    internal static bool TryGetShot(Match match, Fighter me, ServerSkill skill, uint frame, Proto.Vector3? from, Proto.Vector3? speed, float fall,
        out Vector3 position, out Vector3 velocity, out float gravity)
    {
        position = from is { } p ? new Vector3(p.x, p.y, p.z) : Vector3.Zero;
        velocity = speed is { } v ? new Vector3(v.x, v.y, v.z) : Vector3.Zero;
        gravity = fall;
        var ship = me.Ship!.StateAt(frame).Position;
        if (!skill.IsAimed)
        {
            (position, velocity, gravity) = (ship, Vector3.Zero, 0);
            return true;
        }
        if (!((position.ToPlane() - ship.ToPlane()).magnitude <= MuzzleReach) || !float.IsFinite(position.Y) || !float.IsFinite(velocity.Length()))
            return false;
        // From higher up a shell would fly over islands, and much farther.
        var water = match.Simulation.Waves?.HeightAccurate(position.X, position.Z, Frame.FramesToSecondsWrapped(frame)) ?? 0;
        position.Y = Math.Clamp(position.Y, water, water + MaxMuzzleHeight);
        // Aim with the same figures at a point on the shot's way: what comes out is the only way to get there.
        var across = new Vector3(velocity.X, 0, velocity.Z).Length();
        var expected = 0f;
        Ballistics.Aim(skill.Row, skill.Speed, skill.MaxRange, skill.Row.FlightTime ?? 0, position,
            position + Vector3.Normalize(velocity with { Y = 0 } + new Vector3(0, 0, 1e-6f)) * skill.MaxRange * 0.5f, out var usual, ref expected);
        gravity = expected;
        return skill.Row.Aiming switch
        {
            Data.SkillAiming.Type.LINE => velocity.Length() <= skill.Speed * 1.01f + 0.01f,
            Data.SkillAiming.Type.HIGH_ARC => across <= skill.MaxRange / (skill.Row.FlightTime ?? 1) * 1.01f + 0.01f && MathF.Abs(velocity.Y) <= MathF.Abs(usual.Y) * 1.01f + 0.01f,
            _ => MathF.Abs(across - skill.Speed) <= skill.Speed * 0.01f + 0.01f && MathF.Abs(velocity.Y) <= 4 * (skill.Row.ArcHeight ?? 0) * skill.Speed / skill.MaxRange * 1.01f + 0.01f,
        };
    }

    private void SendCooldown(Match match, Fighter me, ServerSkill skill)
    {
        Send(new CooldownChanged { skill_index = skill.Index, cooldown_end = match.ReadyAt(me, skill) });
        if (skill.ClipSize == null)
            return;
        var ammo = new Ammo { player_id = me.Id, timestamp = match.Frame };
        ammo.skill_ammo.Add(new Ammo.SkillAmmo { skill_index = skill.Index, ammo = skill.ClipLeft });
        Send(ammo);
    }

    private void Release(ItemRelease message)
    {
        if (Battle is { Match: { } match, Player: { IsAfloat: true } me } && me.Skills.ElementAtOrDefault((int)message.skill_index) is { Row.ReloadOnRelease: true } skill
            && skill.ClipLeft < skill.ClipSize)
            skill.Reload(match.Frame);
    }

    private void Select(SelectedWeapon message)
    {
        if (Battle is { Match: { } match, Player: { } me } && me.Skills.ElementAtOrDefault((int)message.index) is { } weapon)
            match.SelectWeapon(me, weapon);
    }

    /// <summary>
    /// Passes on the player's call, and lets a bot answer and follow it: the one who is meant, else the nearest. It goes through the match, so that
    /// spectators get it too.
    /// </summary>
    private void AnswerCall(Emote message)
    {
        if (Battle is not { Match: { } match, Player: { IsAfloat: true } me } || message.action is Emote.Action.YES or Emote.Action.NO)
            return;
        // Where there is no ring, nobody can take it.
        if (message.action == Emote.Action.CAPTURE && !match.Rules.Capture())
            return;
        var named = message.target_boatSpecified ? match.Fighters.FirstOrDefault(fighter => fighter.Ship?.Id == message.target_boat) : null;
        var call = new Emote { sender = me.Id, action = message.action, sequence = message.sequence };
        if (named != null)
            call.target_boat = named.Ship!.Id;
        match.Send(call, except: me);
        var mates = match.Fighters.Where(fighter => fighter.Team == me.Team && fighter is { IsAfloat: true, Bot: Bot });
        // A mate who is told to take the ring answers. If all shall follow or help somebody, another one does.
        var mate = message.action == Emote.Action.CAPTURE && named != null && named != me ? mates.FirstOrDefault(fighter => fighter == named)
            : mates.Where(fighter => fighter != named).MinBy(fighter => Match.Distance(me, fighter));
        if (mate == null)
            return;
        var agrees = Session.Random.Next(4) != 0;
        match.Send(new Emote { sender = mate.Id, action = agrees ? Emote.Action.YES : Emote.Action.NO, sequence = match.Frame });
        if (!agrees)
            return;
        match.Send(new LikeEmote { sender = me.Id, sequence = message.sequence, liker = mate.Id });
        ((Bot)mate.Bot!).FollowCall(message.action, message.action == Emote.Action.ATTACK ? named : named ?? me);
    }
}
