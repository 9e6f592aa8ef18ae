#include "engine/sound/clip_job.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace engine {

struct ClipJob::Shared {
    Work work;
    std::atomic<bool> cancelled = false;
    std::atomic<bool> done = false;
    std::shared_ptr<const Samples> samples;
    std::exception_ptr error;

    void Run() {
        try {
            if (!cancelled) samples = std::make_shared<Samples>(work(cancelled));
        } catch (const std::exception&) {
            error = std::current_exception();
        }
        done = true;
        done.notify_all();
    }
};

namespace {

// Ends with the process, in the middle of whatever it does.
class ClipWorkers {
public:
    ClipWorkers() {
        const unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u);
        for (unsigned i = 0; i < count; ++i) m_threads.emplace_back([this](std::stop_token stop) { Work(stop); });
    }

    void Add(std::shared_ptr<ClipJob::Shared> job) {
        const std::lock_guard lock(m_mutex);
        m_waiting.push_back(std::move(job));
        m_wake.notify_one();
    }

private:
    void Work(std::stop_token stop) {
        std::unique_lock lock(m_mutex);
        while (m_wake.wait(lock, stop, [this] { return !m_waiting.empty(); }) && !stop.stop_requested()) {
            const std::shared_ptr<ClipJob::Shared> job = std::move(m_waiting.front());
            m_waiting.pop_front();
            lock.unlock();
            const std::stop_callback cancel(stop, [&] { job->cancelled = true; });
            job->Run();
            lock.lock();
        }
    }

    std::mutex m_mutex;
    std::condition_variable_any m_wake;
    std::deque<std::shared_ptr<ClipJob::Shared>> m_waiting;
    std::vector<std::jthread> m_threads;  // last: they end first
};

}  // namespace

ClipJob::ClipJob(Work work) : m_shared(std::make_shared<Shared>()) {
    static ClipWorkers workers;
    m_shared->work = std::move(work);
    workers.Add(m_shared);
}

ClipJob::~ClipJob() {
    m_shared->cancelled = true;
}

bool ClipJob::IsDone() const {
    return m_shared->done;
}

std::shared_ptr<const Samples> ClipJob::Result() const {
    m_shared->done.wait(false);
    if (m_shared->error) std::rethrow_exception(m_shared->error);
    return m_shared->samples;
}

}  // namespace engine
