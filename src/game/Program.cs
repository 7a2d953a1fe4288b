using Zorth.Practice;

try
{
    if (ServerChoice.Serve(args))
        return 0;
    using var server = ServerChoice.Start(args);
    Console.WriteLine("Gullwake");
    return 0;
}
catch (FormatException e)
{
    Console.Error.WriteLine(e.Message);
    return 2;
}
