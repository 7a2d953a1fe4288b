using Zorth.Benchmarks;

if (args is ["network"])
    NetworkComparison.Run();
