using System.Collections;
using Zorth.Engine;

namespace Zorth.Battle;

/// <summary>Shows everything below in its finest form, however far it is.</summary>
public sealed class ForceLOD : Behaviour
{
    protected override void OnEnable() => StartRoutine(ApplySoon());

    private IEnumerator ApplySoon()
    {
        yield return null;
        Apply();
    }

    public void Apply()
    {
        foreach (var levels in GetAllInChildren<LevelOfDetail>(true))
            levels.Forced = 0;
    }
}
