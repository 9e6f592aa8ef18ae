#pragma once

#include <functional>
#include <memory>

#include "engine/time/loop.h"

namespace services {

// Work for the Callbacks step of every frame, for as long as its owner lives.
class FrameCallback {
public:
    // Only the first call counts.
    void Start(std::function<void()> work) {
        if (m_work) return;
        m_work = std::make_shared<std::function<void()>>(std::move(work));
        engine::Loop::Join(engine::FrameStep::Callbacks, [weak = std::weak_ptr(m_work)] {
            if (const auto alive = weak.lock()) (*alive)();
        });
    }

private:
    std::shared_ptr<std::function<void()>> m_work;
};

}  // namespace services
