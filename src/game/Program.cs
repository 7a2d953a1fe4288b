Console.WriteLine("Gullwake");
