/*
 * Checks when tasks, tweens and clips on a component go on and when they end. A test starts one on
 * the shared idle host, advances the world by a number of frames, and compares the story, in which
 * Note puts the frame number behind each event. The expected numbers rest on 60 frames to the
 * second, so half a second is 30 frames.
 */
using Tests.Engine.Scene;

namespace Tests.Engine.Tasks;

public class TaskTests : WorldTest
{
    private readonly Idler host;
    private readonly List<string> story = [];

    /// <summary>
    /// The host gets a parent so that a test can deactivate it from above as well as directly.
    /// </summary>
    public TaskTests() => host = new SceneObject("host", new SceneObject("above")).Add<Idler>();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatAwaitsAnotherThreadGoesOnInAFrameOfItsOwnWorld(bool worldEnds)
    {
        var work = new TaskCompletionSource();
        List<int> threads = [];
        async Task Await()
        {
            await work.Task;
            threads.Add(Environment.CurrentManagedThreadId);
        }
        IEnumerator<Wait> Yield()
        {
            yield return Wait.NextFrame;
            yield return Wait.For(Await());
            threads.Add(Environment.CurrentManagedThreadId);
        }
        host.StartTask(Yield());
        // The first frame ends the NextFrame wait, after which Await runs up to the unfinished
        // work and hangs there.
        Frames(2);

        var worker = new Thread(work.SetResult);
        worker.Start();
        worker.Join();
        // The work was completed on the worker, which has ended by now. An empty list shows that
        // the continuation did not run there but waits for a frame.
        Assert.Empty(threads);
        if (worldEnds) World.Reset();
        Frames();

        Assert.Equal(Enumerable.Repeat(Environment.CurrentManagedThreadId, worldEnds ? 0 : 2), threads);
    }

    [Fact]
    public void EachWaitEndsInItsFrame()
    {
        IEnumerator<Wait> Inner()
        {
            yield return Wait.Seconds(0.5f);
            Note("seconds");
        }
        IEnumerator<Wait> Outer()
        {
            Note("start");
            yield return Wait.Until(() => true);
            Note("at once");
            yield return Wait.NextFrame;
            Note("frame");
            yield return Wait.For(Inner());
            Note("nested");
            yield return Wait.Until(() => Clock.Frame == 40);
            Note("condition");
            yield return Wait.EndOfFrame;
            yield return Wait.EndOfFrame;
            Note("ends");
        }
        var task = host.StartTask(Outer());
        // The nested wait begins in frame 1 and lasts 30 frames, hence 31. Of the two EndOfFrame
        // waits the first ends within frame 40 and the second in 41.
        Frames(60);

        Assert.Equal(["start 0", "at once 0", "frame 1", "seconds 31", "nested 31", "condition 40", "ends 41"], story);
        Assert.False(task.IsRunning);
    }

    [Fact]
    public void ATaskStartedInAStepWaitsForTheNextFrameAndTasksKeepTheirStartOrder()
    {
        IEnumerator<Wait> Later(string name)
        {
            yield return Wait.NextFrame;
            Note(name);
        }
        World.PointerStage.Once(() =>
        {
            host.StartTask(Later("first"));
            host.StartTask(Later("second"));
        });
        // The stage runs in frame 1, so NextFrame means frame 2 for both tasks.
        Frames(2);
        Assert.Equal(["first 2", "second 2"], story);
    }

    [Fact]
    public void ATaskThatDeactivatesItsObjectFinishesItsStretchIsDisposedAndNeverResumes()
    {
        IEnumerator<Wait> Task()
        {
            try
            {
                yield return Wait.NextFrame;
                host.Object.Parent!.SetActive(false);
                Note("went on");
                yield return Wait.NextFrame;
                Note("resumed");
            }
            finally
            {
                Note("disposed");
            }
        }
        host.StartTask(Task());
        Frames();
        // A task started on an inactive host never enters its try block, or the story would hold a
        // second "disposed".
        Assert.False(host.StartTask(Task()).IsRunning);
        host.Object.Parent!.SetActive(true);
        Frames(3);

        Assert.Equal(["went on 1", "disposed 1"], story);
    }

    [Fact]
    public void ATweenEasesEndsExactlyAndIsReplacedWithoutAJump()
    {
        float value = 0;
        var tween = new Tween(host, () => value, v => value = v);
        tween.To(10, 1, () => Note("replaced"));
        Frames(15);
        // A quarter of the way, smooth easing gives 3/16 - 2/64 = 0.15625, times 10.
        Assert.Equal(1.5625f, value, 3);

        tween.To(0.3f, 0.5f, () => Note("ended"));
        Frames();
        // One frame into the new tween the value has barely moved from 1.5625, so it began there
        // and not at 0 or 10.
        Assert.InRange(value, 1.55f, 1.5625f);
        Frames(29);
        Assert.Equal((0.3f, false), (value, tween.IsPlaying));
        Assert.Equal(["ended 45"], story);
    }

    [Fact]
    public void AClipSwingsBackAndForthAndEndsWhenItsHostIsHidden()
    {
        float value = 0;
        var clip = new Clip(host) { Wrap = ClipWrap.PingPong }.Add(Curve.Linear(0, 4, 1), v => value = v).Play();
        Seconds(1.25f);
        // After 1.25 s the clip is a quarter second into its way back, at 4 - 1 = 3. Hiding the
        // host then puts the value at the end of the curve, 4.
        Assert.Equal(3, value, 3);

        host.Object.SetActive(false);
        Frames();
        Assert.Equal((4, false), (value, clip.IsPlaying));
    }

    [Fact]
    public void AClipCanBePlayedAgainFromItsOwnEnd()
    {
        var clip = new Clip(host).Add(0, 1, 0.1f, _ => { });
        // The callback restarts the clip that is just ending. Two runs of 6 frames make 12.
        clip.Play(() => clip.Play(() => Note("twice")));
        Seconds(1);
        Assert.Equal(["twice 12"], story);
    }

    private void Note(string what) => story.Add($"{what} {Clock.Frame}");
}
