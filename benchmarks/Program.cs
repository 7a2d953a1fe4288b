Console.WriteLine("Benchmarks: none chosen.");
