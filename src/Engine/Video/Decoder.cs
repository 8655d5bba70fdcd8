using System.Collections.Concurrent;
using System.Diagnostics;
using System.IO.Pipes;
using System.Runtime.InteropServices;

namespace Engine.Video;

/// <summary>
/// One run of FFmpeg, whose output arrives in blocks of one size a few ahead of their use. A thread of its own starts, reads and ends
/// the process, so that nothing here stalls a frame. Should the program die, the process ends at its broken pipe.
/// </summary>
internal sealed class Decoder : IDisposable
{
    private readonly BlockingCollection<byte[]> ready;
    private readonly ConcurrentBag<byte[]> spare = [];
    private readonly CancellationTokenSource stop = new();
    private readonly int blockSize;
    private readonly long started = Stopwatch.GetTimestamp();

    public Decoder(VideoClip clip, double from, string[] output, int blockSize, int blocksAhead)
    {
        (this.blockSize, ready) = (blockSize, new(blocksAhead));
        string[] arguments = ["-nostdin", "-ss", FormattableString.Invariant($"{from:0.####}"), .. Ffmpeg.Input(clip.File), .. output, "-"];
        new Thread(() => Run(arguments)) { IsBackground = true, Name = "Video decoder" }.Start();
    }

    /// <summary>The process has ended, and all that it gave has been taken.</summary>
    public bool IsSpent => ready.IsCompleted;

    /// <summary>As many blocks wait as there is room for, or all that are left.</summary>
    public bool IsAhead => ready.Count == ready.BoundedCapacity || ready.IsAddingCompleted;

    /// <summary>How long the first block took to come.</summary>
    public double StartSeconds { get; private set; }

    /// <summary>Why the process failed, once it <see cref="IsSpent"/>.</summary>
    public string? Fault { get; private set; }

    /// <summary>Null while the next block is not there. Hand it to <see cref="Recycle"/> when done with it.</summary>
    public byte[]? Take(bool wait = false) => ready.TryTake(out byte[]? block, wait ? Timeout.Infinite : 0) ? block : null;

    public void Recycle(byte[] block)
    {
        if (block.Length == blockSize) spare.Add(block);
    }

    public void Dispose() => _ = stop.CancelAsync();

    private void Run(string[] arguments)
    {
        try
        {
            using Process process = Ffmpeg.Start("ffmpeg", arguments);
            using var ending = stop.Token.Register(process.Kill);
            string complaint = "";
            process.ErrorDataReceived += (_, line) => complaint = line.Data ?? complaint;
            process.BeginErrorReadLine();
            Widen(process.StandardOutput.BaseStream);
            Read(process.StandardOutput.BaseStream);
            process.WaitForExit();
            if (process.ExitCode != 0) Fault = $"The decoder ended with code {process.ExitCode}. {complaint}".Trim();
        }
        catch (IOException fault)
        {
            Fault = fault.Message;
        }
        finally
        {
            ready.CompleteAdding();
        }
    }

    /// <summary>
    /// A frame fills Linux's usual pipe some sixty times, and on a busy machine each time costs both ends a turn in the scheduler's queue.
    /// If the system refuses, the pipe stays as it is.
    /// </summary>
    private static void Widen(Stream output)
    {
        const int SetPipeSize = 1031, Bytes = 1 << 20;
        if (OperatingSystem.IsLinux() && output is PipeStream pipe) _ = fcntl(pipe.SafePipeHandle, SetPipeSize, Bytes);
    }

    [DllImport("libc")]
    private static extern int fcntl(SafeHandle file, int command, int argument);

    private void Read(Stream output)
    {
        try
        {
            while (true)
            {
                byte[] block = spare.TryTake(out byte[]? used) ? used : new byte[blockSize];
                if (output.ReadAtLeast(block, blockSize, throwOnEndOfStream: false) < blockSize) return;
                if (StartSeconds == 0) StartSeconds = Stopwatch.GetElapsedTime(started).TotalSeconds;
                ready.Add(block, stop.Token);
            }
        }
        catch (OperationCanceledException)
        {
            // Nobody wants the rest, and the process is being ended.
        }
    }
}
