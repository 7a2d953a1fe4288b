using Zorth.Proto;
using Zorth.Rules.Match;
using Zorth.Rules.Net;
using Vector3 = System.Numerics.Vector3;

namespace Zorth.Practice;

/// <summary>
/// Handles what the client sends in battle: using skills, selecting weapons and ships, calls to mates. A use that is too early or impossible is
/// refused, and the client is sent the right cooldown.
/// </summary>
public sealed class Combat : Feature
{
    /// <summary>Frames by which the client may use a skill before its cooldown ends here.</summary>
    private const int CooldownSlack = 3;

    /// <summary>Most frames that a message may have taken to arrive.</summary>
    private const int MaxMessageAge = 30;

    /// <summary>Largest distance from the ship's centre to the muzzle, including the difference between the positions here and at the client.</summary>
    private const float MuzzleReach = 2.5f;

    /// <summary>Greatest height of a gun above the water.</summary>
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
        uint? userdata = message.userdataSpecified ? message.userdata : null;
        if (me.IsStunned)
        {
            var refused = new ActivationRejectedByStun();
            if (userdata is { } number)
                refused.userdata = number;
            Send(refused);
            return;
        }
        var frame = Math.Clamp(message.timestamp, match.Frame - Math.Min(match.Frame, MaxMessageAge), match.Frame);
        if (!match.IsFighting || !me.IsAfloat || frame + CooldownSlack < match.ReadyAt(me, skill) || skill is { ClipSize: not null, ClipLeft: 0 }
            || Check(match, new Activation(me, skill, frame, message.position?.ToEngine() ?? default, message.velocity?.ToEngine() ?? default)) is not { } use)
        {
            SendCooldown(match, me, skill);
            return;
        }
        var areAnglesPossible = message.angles.Count == skill.Count && message.angles.TrueForAll(a => MathF.Abs(a) <= (skill.Row.AimingSpread ?? 0) * MathF.PI / 180);
        match.Activate(use with { Userdata = userdata, Angles = areAnglesPossible ? [.. message.angles] : [] });
    }

    /// <summary>
    /// Checks that a shot that the client sent begins at the ship and flies as the skill's shots do. Returns it with the height and gravity that it
    /// really has; null if it can't be.
    /// </summary>
    internal static Activation? Check(Match match, Activation sent)
    {
        var (skill, frame, position, velocity) = (sent.Skill, sent.Frame, sent.Position, sent.Velocity);
        var ship = sent.Fighter.Ship!.StateAt(frame).Position;
        if (!skill.IsAimed)
            return new Activation(sent.Fighter, skill, frame, ship);
        if (!((position.ToPlane() - ship.ToPlane()).magnitude <= MuzzleReach) || !float.IsFinite(position.Y) || !float.IsFinite(velocity.Length()))
            return null;
        // From a higher place a shell would fly over islands, and much farther.
        var water = match.Simulation.Waves?.HeightAccurate(position.X, position.Z, Frame.FramesToSecondsWrapped(frame)) ?? 0;
        position.Y = Math.Clamp(position.Y, water, water + MaxMuzzleHeight);
        // Aims at a point in the same direction with the skill's own values, and compares the shot with the result.
        var horizontalSpeed = new Vector3(velocity.X, 0, velocity.Z).Length();
        var direction = Vector3.Normalize(velocity with { Y = 0 } + new Vector3(0, 0, 1e-6f));
        var expected = Activation.Aim(sent.Fighter, skill, frame, position, position + direction * skill.MaxRange * 0.5f);
        var isPossible = skill.Row.Aiming switch
        {
            Data.SkillAiming.Type.LINE => velocity.Length() <= skill.Speed * 1.01f + 0.01f,
            Data.SkillAiming.Type.HIGH_ARC => horizontalSpeed <= skill.MaxRange / (skill.Row.FlightTime ?? 1) * 1.01f + 0.01f
                && MathF.Abs(velocity.Y) <= MathF.Abs(expected.Velocity.Y) * 1.01f + 0.01f,
            _ => MathF.Abs(horizontalSpeed - skill.Speed) <= skill.Speed * 0.01f + 0.01f && MathF.Abs(velocity.Y) <= 4 * (skill.Row.ArcHeight ?? 0) * skill.Speed / skill.MaxRange * 1.01f + 0.01f,
        };
        return isPossible ? expected with { Velocity = velocity } : null;
    }

    /// <summary>Sends the client the skill's real cooldown and clip, which it has counted differently.</summary>
    private void SendCooldown(Match match, Fighter me, ServerSkill skill)
    {
        Send(new CooldownChanged { skill_index = skill.Index, cooldown_end = match.ReadyAt(me, skill) });
        if (skill.ClipSize == null)
            return;
        var ammo = new Ammo { player_id = me.Id, timestamp = match.Frame };
        ammo.skill_ammo.Add(new Ammo.SkillAmmo { skill_index = skill.Index, ammo = skill.ClipLeft });
        Send(ammo);
    }

    /// <summary>Reloads a weapon whose trigger was released, if it is one that reloads then.</summary>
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
    /// Passes the player's call on to the match, so that spectators get it too, and lets a bot answer and follow it: the one that the call is for,
    /// else the nearest.
    /// </summary>
    private void AnswerCall(Emote message)
    {
        if (Battle is not { Match: { } match, Player: { IsAfloat: true } me } || message.action is Emote.Action.YES or Emote.Action.NO)
            return;
        // Without a capture ring, nobody can capture it.
        if (message.action == Emote.Action.CAPTURE && !match.Rules.Capture())
            return;
        var target = message.target_boatSpecified ? match.Fighters.FirstOrDefault(fighter => fighter.Ship?.Id == message.target_boat) : null;
        var call = new Emote { sender = me.Id, action = message.action, sequence = message.sequence };
        if (target != null)
            call.target_boat = target.Ship!.Id;
        match.Send(call, except: me);
        var mates = match.Fighters.Where(fighter => fighter.Team == me.Team && fighter is { IsAfloat: true, Bot: Bot });
        // A mate who is asked to capture the ring answers. A call to follow or help somebody is answered by another.
        var mate = message.action == Emote.Action.CAPTURE && target != null && target != me ? mates.FirstOrDefault(fighter => fighter == target)
            : mates.Where(fighter => fighter != target).MinBy(fighter => Match.Distance(me, fighter));
        if (mate == null)
            return;
        var agrees = Session.Random.Next(4) != 0;
        match.Send(new Emote { sender = mate.Id, action = agrees ? Emote.Action.YES : Emote.Action.NO, sequence = match.Frame });
        if (!agrees)
            return;
        match.Send(new LikeEmote { sender = me.Id, sequence = message.sequence, liker = mate.Id });
        ((Bot)mate.Bot!).FollowCall(message.action, message.action == Emote.Action.ATTACK ? target : target ?? me);
    }
}
