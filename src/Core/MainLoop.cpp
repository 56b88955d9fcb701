/*
 * Runs the UI thread's frames and lets other threads hand it work. Posted actions enter the inbox
 * under its mutex and are taken out by RunContinuations, which then ends the timed waits that are
 * due; RunEndOfFrame ends the waits for the frame's end. The turns have no lock, so whatever
 * touches them, such as Delay or GetFrame, belongs on the UI thread. BeginFrame must come first in
 * a frame, as a timed wait ends only under a higher frame number than the one it began in. The
 * workers have a queue and mutex of their own.
 */
#include "Core/MainLoop.h"

#include "Core/UnhandledExceptions.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>

namespace Lark {

namespace MainLoop {

namespace {

using Clock = std::chrono::steady_clock;

auto const UiThread = std::this_thread::get_id();
auto const Start = Clock::now();

constexpr int WorkerCount = 3;

struct Wait {
    uint64_t BegunIn = 0; // The frame.
    TaskSource<> Source;
    CancellationToken Token;
};

// Touched by the UI thread only.
struct Turns {
    uint64_t Frame = 0;
    std::multimap<double, Wait> Waits; // By the time at which they are due.
    std::vector<TaskSource<>> EndOfFrameWaits;
    double SteeredSecondsPerFrame = 0;
    double SteeredNow = 0;
    bool IsSteered = false;
    std::function<void()> FrameSteps;
};

Turns& GetTurns()
{
    static Turns turns;
    return turns;
}

// Handed over by other threads.
struct Inbox {
    std::mutex Mutex;
    std::condition_variable HasCome;
    std::vector<std::function<void()>> Actions;
    std::function<void()> WakeUp;
};

Inbox& GetInbox()
{
    static Inbox inbox;
    return inbox;
}

class Workers {
public:
    ~Workers() { Stop(); }

    void Run(std::function<void()> work)
    {
        std::lock_guard const lock(_mutex);
        _work.push_back(std::move(work));
        // Idle threads count too, so one is added only when needed: with 1 busy thread and 1 piece
        // of work queued the target is 2, with 3 busy and 5 queued it stays 3.
        while (_threads.size() < std::min<std::size_t>(WorkerCount, _work.size() + _busy))
            _threads.emplace_back([this] { Work(); });
        _hasWork.notify_one();
    }

    bool IsBusy()
    {
        std::lock_guard const lock(_mutex);
        return _busy > 0 || !_work.empty();
    }

    // Drops queued work but waits for running work to finish. Resetting the flag lets Run start
    // new threads later.
    void Stop()
    {
        {
            std::lock_guard const lock(_mutex);
            _isStopping = true;
            _work.clear();
        }
        _hasWork.notify_all();
        for (auto& thread : _threads)
            thread.join();
        _threads.clear();
        _isStopping = false;
    }

private:
    void Work()
    {
        std::unique_lock lock(_mutex);
        while (true) {
            _hasWork.wait(lock, [this] { return _isStopping || !_work.empty(); });
            if (_isStopping)
                return;
            auto work = std::move(_work.front());
            _work.pop_front();
            ++_busy;
            lock.unlock();
            work();
            // Freed outside the lock and before _busy falls: destructors of its captures may call
            // Run, and IsBusy stays true until they are done.
            work = nullptr;
            lock.lock();
            --_busy;
        }
    }

    std::mutex _mutex;
    std::condition_variable _hasWork;
    std::deque<std::function<void()>> _work;
    std::vector<std::thread> _threads;
    std::size_t _busy = 0;
    bool _isStopping = false;
};

Workers& GetWorkers()
{
    GetInbox(); // Made first, it is still there for what the workers post while the program ends.
    static Workers workers;
    return workers;
}

std::atomic<int> s_outsideWorks = 0;

// Ends what is due, in the order of the due times; what begins meanwhile waits for a later frame.
void EndWaits(std::multimap<double, Wait>& waits, double now, uint64_t frame)
{
    // Collected first and ended after, since a resumed coroutine may insert new waits into the
    // map, which erase_if must not meet while walking it.
    std::vector<Wait> due;
    std::erase_if(waits, [&](auto const& entry) {
        auto const& [time, wait] = entry;
        bool const isDue = wait.BegunIn < frame && (time <= now || wait.Token.IsCancelled());
        if (isDue)
            due.push_back(wait);
        return isDue;
    });
    for (auto const& wait : due) {
        if (wait.Token.IsCancelled())
            wait.Source.SetCancelled();
        else
            wait.Source.SetCompleted();
    }
}

Task<> WaitUntil(double due, CancellationToken token)
{
    auto& turns = GetTurns();
    return turns.Waits.insert({due, {turns.Frame, {}, std::move(token)}})->second.Source.GetTask();
}

}

bool IsUiThread() { return std::this_thread::get_id() == UiThread; }

void Post(std::function<void()> action)
{
    auto& inbox = GetInbox();
    std::function<void()> wakeUp;
    {
        std::lock_guard const lock(inbox.Mutex);
        inbox.Actions.push_back(std::move(action));
        // Copied under the lock and called outside it, so the wake-up may itself take the inbox's
        // lock.
        wakeUp = inbox.WakeUp;
    }
    inbox.HasCome.notify_one();
    if (wakeUp)
        wakeUp();
}

double Now()
{
    auto const& turns = GetTurns();
    return turns.IsSteered ? turns.SteeredNow : std::chrono::duration<double>(Clock::now() - Start).count();
}

Task<> Delay(int milliseconds, CancellationToken token)
{
    return WaitUntil(Now() + std::max(1, milliseconds) / 1000.0, std::move(token));
}

// Time 0 has already passed, so only the frame number holds it back: begun in frame 7, it ends in
// frame 8.
Task<> NextFrame() { return WaitUntil(0, {}); }

Task<> EndOfFrame() { return GetTurns().EndOfFrameWaits.emplace_back().GetTask(); }

void RunOnWorker(std::function<void()> work) { GetWorkers().Run(std::move(work)); }

OutsideWork::OutsideWork() { ++s_outsideWorks; }

OutsideWork::~OutsideWork() { --s_outsideWorks; }

bool HasOutsideWork() { return s_outsideWorks > 0 || GetWorkers().IsBusy(); }

void SleepUntilPost(double seconds)
{
    auto& inbox = GetInbox();
    std::unique_lock lock(inbox.Mutex);
    inbox.HasCome.wait_for(lock, std::chrono::duration<double>(seconds), [&inbox] { return !inbox.Actions.empty(); });
}

void BeginFrame() { ++GetTurns().Frame; }

void RunContinuations()
{
    auto& inbox = GetInbox();
    std::vector<std::function<void()>> actions;
    {
        std::lock_guard const lock(inbox.Mutex);
        // What these actions post lands in the emptied inbox and runs at the next call, so an
        // action that posts itself again can't keep this loop going.
        actions.swap(inbox.Actions);
    }
    for (auto& action : actions) {
        try {
            std::exchange(action, nullptr)();
        } catch (...) {
            ReportUnhandled("A posted action");
        }
    }
    auto& turns = GetTurns();
    EndWaits(turns.Waits, Now(), turns.Frame);
}

void RunEndOfFrame()
{
    for (auto const& wait : std::exchange(GetTurns().EndOfFrameWaits, {}))
        wait.SetCompleted();
}

uint64_t GetFrame() { return GetTurns().Frame; }

std::optional<double> GetNextDue()
{
    {
        auto& inbox = GetInbox();
        std::lock_guard const lock(inbox.Mutex);
        if (!inbox.Actions.empty())
            return Now();
    }
    auto const& turns = GetTurns();
    if (!turns.EndOfFrameWaits.empty())
        return Now();
    if (turns.Waits.empty())
        return std::nullopt;
    // A cancelled wait may stand anywhere in the map, yet wants a frame at once, so the earliest
    // time alone doesn't tell.
    bool const isOneCancelled = std::any_of(
        turns.Waits.begin(), turns.Waits.end(), [](auto const& entry) { return entry.second.Token.IsCancelled(); });
    return isOneCancelled ? Now() : std::max(turns.Waits.begin()->first, Now());
}

void SetWakeUp(std::function<void()> wakeUp)
{
    auto& inbox = GetInbox();
    std::lock_guard const lock(inbox.Mutex);
    inbox.WakeUp = std::move(wakeUp);
}

void SetFrame(std::function<void()> frame) { GetTurns().FrameSteps = std::move(frame); }

void StepFrame()
{
    auto& turns = GetTurns();
    turns.SteeredNow += turns.SteeredSecondsPerFrame;
    // A set frame replaces the three steps below and has to call them itself.
    if (auto const frame = turns.FrameSteps) { // A copy: the frame may replace itself.
        frame();
        return;
    }
    BeginFrame();
    RunContinuations();
    RunEndOfFrame();
}

void RunUntil(std::function<bool()> const& isDone)
{
    while (!isDone()) {
        StepFrame();
        if (isDone())
            return;
        if (GetTurns().IsSteered) {
            std::this_thread::yield(); // Workers may still be at it.
            continue;
        }
        auto const due = GetNextDue();
        // Sleeps up to 0.02 s for a wait due in 0.02 s, but at most 0.05 s for one due in 2 s, as
        // isDone may turn true without a post.
        SleepUntilPost(due ? std::clamp(*due - Now(), 0.0, 0.05) : 0.05);
    }
}

void SteerClock(double secondsPerFrame)
{
    auto& turns = GetTurns();
    // Read before IsSteered changes, so simulated time goes on from the present time without a
    // jump.
    turns.SteeredNow = Now();
    turns.SteeredSecondsPerFrame = secondsPerFrame;
    turns.IsSteered = secondsPerFrame > 0;
}

void AdvanceClock(double seconds) { GetTurns().SteeredNow += seconds; }

void Shutdown()
{
    // Workers stop first, so that work still running can't post after the inbox is emptied.
    GetWorkers().Stop();
    Detail::TaskFrame::DestroyAll();
    auto& turns = GetTurns();
    turns.Waits.clear();
    turns.EndOfFrameWaits.clear();
    auto& inbox = GetInbox();
    // Declared before the lock and so destroyed after it is released: destructors of dropped
    // actions may post again without a deadlock.
    std::vector<std::function<void()>> actions;
    std::lock_guard const lock(inbox.Mutex);
    actions.swap(inbox.Actions);
}

}

}
