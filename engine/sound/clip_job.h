#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>

#include "engine/sound/samples.h"

namespace engine {

// The making of one clip's samples, on a worker thread. Dropping it cancels the work.
class ClipJob {
public:
    using Work = std::function<Samples(const std::atomic<bool>& cancelled)>;

    explicit ClipJob(Work work);
    ~ClipJob();
    ClipJob(const ClipJob&) = delete;

    bool IsDone() const;
    std::shared_ptr<const Samples> Result() const;  // waits for it; raises what the work raised

    struct Shared;

private:
    std::shared_ptr<Shared> m_shared;
};

}  // namespace engine
