#pragma once

#include <memory>
#include <string>

#include "game/ui/standard_dialogs/server.h"

// A dialog that somebody has queued. It doesn't keep the dialog alive: one that a reload has dropped from the queue is
// no longer open, although its callback never ran.
template <class Instance = DialogInstance<>>
class OpenDialog {
public:
    void operator=(const std::shared_ptr<Instance>& instance) { m_instance = instance; }

    std::shared_ptr<Instance> Get() const {
        const std::shared_ptr<Instance> instance = m_instance.lock();
        return instance && !instance->IsCompleted() ? instance : nullptr;
    }
    bool IsOpen() const { return Get() != nullptr; }  // shown, or waiting to be
    void Close() {
        if (const auto instance = Get()) instance->CloseNow();
    }

private:
    std::weak_ptr<Instance> m_instance;
};

// The spinner that one owner shows while it waits for the server.
class BlockingSpinner {
public:
    struct Timing {
        float delay;  // seconds before it is seen
        float backgroundMaxAlpha;
        float backgroundFadeIn;  // seconds
    };
    static constexpr Timing c_imposing{1, 1, 0.5f};

    void Show(const std::string& bodyStringId = "STR_LOGGING_IN", Timing timing = c_imposing);  // unless it is open
    void SetText(const std::string& bodyStringId);
    void Clear() { m_dialog.Close(); }

private:
    OpenDialog<DialogInstance_Server> m_dialog;
};
