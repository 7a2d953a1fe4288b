/*
 * Pins the edge cases of the small containers and helpers: the ring buffer, the input window that
 * stores runs of equal samples briefly, strict single lookups, list cutting, pairs and text. The
 * window is checked against a plain list holding the full history, first with chosen cases and
 * then with long random input.
 */
namespace Zorth.Client.Tests;

public class ContainerTests
{
    [Fact]
    public void AFullRingDropsItsOldest()
    {
        var ring = new CircularBuffer<int>(3);
        ring.AddRange([1, 2, 3, 4]);
        // Index 0 is the oldest entry still held, and negative indices count back from the newest.
        // After 1 is dropped, both 0 and -3 mean 2, and both 2 and -1 mean 4.
        Assert.Equal([3, 2, 4, 4, 2], [ring.Count, ring[0], ring[2], ring[-1], ring[-3]]);
        Assert.Throws<ArgumentOutOfRangeException>(() => ring[3]);
        Assert.Throws<ArgumentOutOfRangeException>(() => ring[-4]);
        Assert.Equal([2, 3, 4], ring);
        ring.Clear();
        ring.Add(9);
        Assert.Equal([9], ring);
        Assert.Throws<ArgumentOutOfRangeException>(() => new CircularBuffer<int>(0));
    }

    [Theory]
    [InlineData(new int[0], 3, 0)]
    [InlineData(new[] { 1, 3, 3, 5 }, 3, 1)]
    [InlineData(new[] { 1, 3, 3, 5 }, 4, 3)]
    [InlineData(new[] { 1, 3, 3, 5 }, 6, 4)]
    [InlineData(new[] { 9, 9, 1, 3, 5, 7 }, 5, 2)] // the first two are gone
    public void SearchFindsTheFirstThatIsNotLess(int[] entries, int wanted, int at)
    {
        // With room for 4, the row of six entries leaves 1, 3, 5, 7. Only what is left must be
        // sorted, and positions count from the oldest survivor. When all entries are less, the
        // answer is the count.
        var ring = new CircularBuffer<int>(4);
        ring.AddRange(entries);
        Assert.Equal(at, ring.LowerBound(entry => entry < wanted));
        Assert.Equal(at, ring.LowerBound(wanted, Comparer<int>.Default));
        Assert.Equal(at, ring.LowerBound(wanted));
    }

    [Theory]
    [InlineData(30, "0", "0", 0)]
    [InlineData(30, "5", "5 0", 0)]
    [InlineData(30, "5 5", "5 0", 1)]
    [InlineData(30, "5 5 7", "7 5 5 0", 0)]
    [InlineData(3, "1 2 3", "3 2 1", 0)]
    [InlineData(3, "1 2 3 3", "3 2", 1)]
    [InlineData(4, "1 1 2 3", "3 2 1", 0)]
    [InlineData(3, "1 1 1", "1", 0)]
    public void InputWindowsKeepWhatTheyMust(int size, string pushes, string stored, int offset)
    {
        // Samples are stored newest first. Offset counts further repeats of the newest, and the
        // last stored value fills the rest of the window. In a window of 3, "3 2" with offset 1
        // reads 3 3 2. Once another value arrives the run is written out, as in "7 5 5 0".
        var window = new DeltaWindow<float>(size, 0);
        // Starts with a full window of the default, so that short inputs compare against the same
        // filling.
        var all = Enumerable.Repeat(0f, size).ToList();
        foreach (var sample in pushes.Split(' ').Select(float.Parse))
        {
            window.Push(sample);
            all.Insert(0, sample);
        }
        Assert.Equal(stored, string.Join(' ', window.DataRange));
        Assert.Equal(offset, window.Offset);
        Assert.Equal(all.Take(size), window.ReconstructFullWindow());
    }

    [Fact]
    public void AnyInputComesBackWholeFromItsWindow()
    {
        var random = new Random(7);
        var window = new DeltaWindow<float>(30, 0);
        var all = Enumerable.Repeat(0f, 30).ToList();
        for (var i = 0; i < 5000; i++)
        {
            // Seven in ten samples repeat the latest one, which makes runs long enough to build
            // up, break off and slide out of the window.
            var sample = random.Next(10) < 7 ? window.Latest : random.Next(-1, 2);
            window.Push(sample);
            all.Insert(0, sample);
            all.RemoveAt(30);
            Assert.Equal(all, window.ReconstructFullWindow());
        }
    }

    [Fact]
    public void SingleLookupsAreStrict()
    {
        List<int> list = [1, 2, 3];
        Assert.Equal(2, list.Single(n => n % 2 == 0));
        // These calls go to the project's own lookups and not to LINQ's of the same name, as the
        // exception type shows.
        Assert.Equal("more than one element found", Assert.Throws<FindSingleException>(() => list.Single(n => n % 2 == 1)).Message);
        Assert.Equal("no element found", Assert.Throws<FindSingleException>(() => list.Single(n => n > 5)).Message);
        Assert.Equal(0, list.SingleOrDefault(n => n > 5));
        Assert.Throws<FindSingleException>(() => list.SingleOrDefault(n => n < 5));
        var dict = new Dictionary<string, int> { ["a"] = 1, ["b"] = 2 };
        Assert.Equal("b", dict.Single(entry => entry.Value == 2).Key);
        Assert.Throws<FindSingleException>(() => dict.Single(entry => entry.Value > 0));
    }

    [Fact]
    public void ListsAreCutAndFilled()
    {
        List<int> list = [1, 2];
        list.Resize(4, 9);
        Assert.Equal([1, 2, 9, 9], list);
        // Keeps the last three, 2 9 9. Truncate(2) then keeps the first two, and Truncate(5)
        // changes nothing because the list is already shorter.
        list.TruncateFront(3);
        list.Truncate(2);
        list.Truncate(5);
        Assert.Equal([2, 9], list);
        ArrayView.TransferSubArray(list, [10, 11, 12, 13, 14, 15], 2, 3);
        Assert.Equal([2, 9, 12, 13, 14], list);
        Assert.ThrowsAny<ArgumentException>(() => ArrayView.TransferSubArray(list, [1, 2], 1, 2));
        // A range that runs past the source must be refused before anything is appended.
        Assert.Equal(5, list.Count);
        Assert.Equal([(0, "a"), (1, "b")], new[] { "a", "b" }.Enumerate().Select(p => (p.Left, p.Right)));
        Assert.True(3.In(1, 2, 3) && 3.NotIn(1, 2));
        list.Shuffle();
        Assert.Equal([2, 9, 12, 13, 14], list.Order());
    }

    [Fact]
    public void PairsCompareLeftFirst()
    {
        Assert.True(Pair.Make(1, 2).CompareTo(Pair.Make(1, 3)) < 0);
        Assert.True(Pair.Make(2, 0).CompareTo(Pair.Make(1, 9)) > 0);
        Assert.Equal("(1, 2)", Pair.Make(1u, 2u).ToString());
        Assert.Equal("(7, )", Pair.Make(7, (string?)null).ToString());
        var shared = Box.From(0);
        shared.Value++;
        Assert.Equal("1", shared.ToString());
    }

    [Fact]
    public void Texts()
    {
        // The ship emoji takes two chars in UTF-16, so Length would be 4 where 3 code points are
        // counted.
        Assert.Equal(3, "ab\U0001F6A2".CodePointLength());
        Assert.Equal("ship", "ship.txt".RemoveSuffix(".txt"));
        Assert.Equal("ship", "ship".RemoveSuffix(""));
    }
}
