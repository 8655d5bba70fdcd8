namespace Veltis;

public static class Program
{
    /// <summary>Registers the program's scenes and templates and asks for the first scene.</summary>
    public static void Boot()
    {
        Templates.RegisterAll(typeof(Program).Assembly);
        Scenes.Load(0);
    }

    private static int Main(string[] arguments) => 0;
}
