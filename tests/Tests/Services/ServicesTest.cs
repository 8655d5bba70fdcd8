using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Tests.Toolbar;

namespace Tests.Services;

/// <summary>The program as a user starts it, with settings, shipped files and a web server of the test's choice.</summary>
public abstract class ServicesTest : BarTest
{
    private readonly List<string> settings = [];
    private HttpListener? server;

    /// <summary>The path and the body of each request that the server has had.</summary>
    protected ConcurrentQueue<string> Requests { get; } = [];

    protected static OnboardingScreenController Slides => OnboardingScreenController.Required;

    public override void Dispose()
    {
        foreach (string name in settings) Environment.SetEnvironmentVariable(name, null);
        server?.Close();
        base.Dispose();
    }

    protected void Set(string name, string value)
    {
        settings.Add(name);
        Environment.SetEnvironmentVariable(name, value);
    }

    /// <summary>Only the preferences are left of an earlier run.</summary>
    protected void Restart(bool asUser = true)
    {
        World.Reset();
        Start(asUser);
        Seconds(0.7f);
        Hits.Clear();
        HearHits();
    }

    /// <summary>Has the program read a copy of one folder of content, and answers where that is.</summary>
    protected string ShipOwn(string folder)
    {
        string shipped = Resources.Folder, own = Directory.CreateDirectory(Path.Combine(Scratch, "Contentful", folder)).FullName;
        foreach (string entry in Directory.GetFileSystemEntries(shipped).Concat(Directory.GetFileSystemEntries(shipped + "/Contentful")))
        {
            string link = Path.Combine(Scratch, Path.GetRelativePath(shipped, entry));
            if (link == own)
            {
                foreach (string file in Directory.GetFiles(entry)) File.Copy(file, Path.Combine(own, Path.GetFileName(file)));
            }
            else if (!Directory.Exists(link)) File.CreateSymbolicLink(link, entry);
        }
        return own;
    }

    /// <summary>Answers every request on this machine, and gives its address.</summary>
    protected string Serve(Func<string, byte[]> answer)
    {
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        string address = $"http://127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}/";
        probe.Stop();
        var listener = server = new HttpListener { Prefixes = { address } };
        listener.Start();
        _ = Task.Run(async () =>
        {
            while (listener.IsListening)
            {
                var context = await listener.GetContextAsync();
                string path = context.Request.Url!.AbsolutePath;
                Requests.Enqueue($"{path} {await new StreamReader(context.Request.InputStream, Encoding.UTF8).ReadToEndAsync()}");
                context.Response.Close(answer(path), willBlock: true);
            }
        });
        return address;
    }
}
