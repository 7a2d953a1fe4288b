namespace Zorth;

public sealed partial class Sweeper
{
    /// <summary>One contact.</summary>
    public readonly struct SweepResult
    {
        /// <summary>When the contact starts and ends; infinite if it lasts all the time.</summary>
        public readonly float Begin, End;

        public readonly PlaneVector PointOfContact;

        /// <summary>From the moving circle's centre at <see cref="Begin"/> towards the contact.</summary>
        public readonly PlaneVector ImpactVector;

        public SweepResult(float begin, float end, PlaneVector pointOfContact, PlaneVector impactVector)
        {
            Begin = begin;
            End = end;
            PointOfContact = pointOfContact;
            ImpactVector = impactVector;
            if (float.IsNaN(begin) || float.IsNaN(end) || pointOfContact.IsNaN || impactVector.IsNaN)
                Engine.Log.Error("result with nan");
        }
    }
}
