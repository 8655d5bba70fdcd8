/*
 * Replaces xUnit's test framework for this assembly so that several processes can share one list
 * of tests. CreateExecutor makes an Executor, which starts a Runner, and the Runner asks Claim
 * before each test if a claims folder is set. The processes have no other contact than the files
 * in that folder, so it has to be empty when a shared run begins, or tests claimed earlier are
 * left out.
 */
using System.Reflection;
using System.Security.Cryptography;
using System.Text;
using Xunit.Abstractions;
using Xunit.Sdk;

[assembly: TestFramework("Tests.SharedRun", "Tests")]

namespace Tests;

/// <summary>
/// A process has one world, so its tests run one after another. <c>./test</c> starts several processes with one folder of claims:
/// each runs the tests that no other has claimed yet.
/// </summary>
public sealed class SharedRun(IMessageSink diagnostics) : XunitTestFramework(diagnostics)
{
    private static readonly string? Claims = Environment.GetEnvironmentVariable("VELTIS_TEST_CLAIMS");

    protected override ITestFrameworkExecutor CreateExecutor(AssemblyName assembly) =>
        new Executor(assembly, SourceInformationProvider, DiagnosticMessageSink);

    private static bool Claim(IXunitTestCase test)
    {
        // The hash turns an id of any length and with any characters into a valid file name that
        // is the same in every process.
        string path = Path.Combine(Claims!, Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(test.UniqueID))));
        try
        {
            // CreateNew creates the file or fails in one step, so of two processes that try at
            // once just one gets the test.
            File.Open(path, FileMode.CreateNew, FileAccess.Write, FileShare.ReadWrite).Dispose();
            return true;
        }
        catch (IOException) when (File.Exists(path))
        {
            // The filter tells a claimed test from a real fault: if the folder is missing, for
            // example, no such file exists and the exception goes on instead of skipping tests
            // silently.
            return false;
        }
    }

    private sealed class Executor(AssemblyName assembly, ISourceInformationProvider sources, IMessageSink diagnostics)
        : XunitTestFrameworkExecutor(assembly, sources, diagnostics)
    {
        /// <summary>
        /// The base method returns void, so the override can await just as async void; the runner
        /// is disposed after the run has ended.
        /// </summary>
        protected override async void RunTestCases(
            IEnumerable<IXunitTestCase> tests, IMessageSink results, ITestFrameworkExecutionOptions options)
        {
            using var runner = new Runner(TestAssembly, tests, DiagnosticMessageSink, results, options);
            await runner.RunAsync();
        }
    }

    private sealed class Runner(
        ITestAssembly assembly, IEnumerable<IXunitTestCase> tests, IMessageSink diagnostics, IMessageSink results,
        ITestFrameworkExecutionOptions options) : XunitTestAssemblyRunner(assembly, tests, diagnostics, results, options)
    {
        // Lazily, so that a test is claimed only when its turn has come.
        protected override async Task<RunSummary> RunTestCollectionAsync(
            IMessageBus bus, ITestCollection collection, IEnumerable<IXunitTestCase> cases, CancellationTokenSource cancellation)
        {
            if (Claims == null) return await base.RunTestCollectionAsync(bus, collection, cases, cancellation);
            var summary = new RunSummary();
            // Each claimed test runs as a collection by itself, and Aggregate adds its counts and
            // time to the total.
            foreach (var test in cases.Where(Claim))
                summary.Aggregate(await base.RunTestCollectionAsync(bus, collection, [test], cancellation));
            return summary;
        }
    }
}
