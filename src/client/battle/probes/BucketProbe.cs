/*
 * Sorts samples into ranges of equal width and sends each range's share to Analytics. A subclass
 * calls Count for each sample, and Send lets its Fill add values of its own before the shares. The
 * counts aren't reset after the tutorial's report, so the one on destruction covers the whole time
 * again.
 */
using System.Globalization;
using Zorth.Client.Battle.Sim;
using Zorth.Client.Platform;
using Zorth.Data;
using Zorth.Engine;

namespace Zorth.Client.Battle.Probes;

/// <summary>Base class for statistics of a battle: it counts samples in ranges (buckets) and reports their shares at the end, and in the tutorial also after 15 seconds.</summary>
public abstract class BucketProbe : Behaviour
{
    private const float TutorialReport = 15;

    private readonly int[] m_buckets;
    private readonly string[] m_bucketNames;
    private float m_frameTime;

    protected BucketProbe(int count, int width)
    {
        m_buckets = new int[count];
        // With 25 buckets of width 5 the names run from 0-5 to 120-, the last range being open
        // upwards.
        m_bucketNames = [.. Enumerable.Range(0, count).Select(i => i == count - 1 ? $"{i * width}-" : $"{i * width}-{(i + 1) * width}")];
    }

    protected int Samples => m_buckets.Sum();

    protected float FrameTime => m_frameTime;

    protected void Count(int bucket, float dt)
    {
        m_buckets[Math.Clamp(bucket, 0, m_buckets.Length - 1)]++;
        var before = m_frameTime;
        m_frameTime += dt;
        // Only one call can cross the 15 seconds as long as dt isn't negative, so this report
        // isn't repeated.
        if (before < TutorialReport && m_frameTime >= TutorialReport && PlayedMap.MapData?.Type == MapType.Type.TUTORIAL)
            Send();
    }

    protected abstract string EventName { get; }

    protected abstract void Fill(Dictionary<string, string> param);

    private void Send()
    {
        var param = new Dictionary<string, string> { ["map"] = PlayedMap.MapData?.FileName ?? "" };
        Fill(param);
        float all = Samples;
        for (var i = 0; i < m_buckets.Length; i++)
            param["range_" + m_bucketNames[i]] = (m_buckets[i] / all).ToString(CultureInfo.InvariantCulture);
        Analytics.Log(EventName, param, true);
    }

    protected override void OnDestroy()
    {
        // Guards the divisions by the number of samples in Send and in the subclasses' Fill.
        if (Samples > 0)
            Send();
    }
}
