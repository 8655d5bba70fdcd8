namespace Veltis;

public static class Program
{
    public const string Name = "Veltis";

    /// <summary>Registers the program's scenes and templates and asks for the first scene.</summary>
    public static void Boot()
    {
        Templates.RegisterAll(typeof(Program).Assembly);
        Scenes.Load(0);
    }

    private static int Main(string[] arguments) => Launcher.Run(Name, arguments, _ => Boot());
}
