/*
 * Passes messages between two threads through two queues, one for each destination. Each queue has
 * its own mutex, held only while a message is added or taken, so the two directions don't block
 * each other. Taking never waits: an empty queue gives nullopt at once.
 */
#include "game/devtools/bots/thread_safe_messaging.h"

#include <mutex>
#include <queue>
#include <utility>

namespace QM::Automation {

namespace {

class MessageQueue {
public:
    void Add(ThreadSafeMessage message) {
        const std::lock_guard lock(m_mutex);
        m_messages.push(std::move(message));
    }
    std::optional<ThreadSafeMessage> Take() {
        const std::lock_guard lock(m_mutex);
        if (m_messages.empty()) return std::nullopt;
        // Moved out before the pop, which destroys the front element.
        ThreadSafeMessage oldest = std::move(m_messages.front());
        m_messages.pop();
        return oldest;
    }
    void Clear() {
        const std::lock_guard lock(m_mutex);
        m_messages = {};
    }

private:
    std::mutex m_mutex;
    std::queue<ThreadSafeMessage> m_messages;
};

MessageQueue s_messagesToMainThread, s_messagesToChildThread;

}  // namespace

bool ThreadSafeMessaging::TryAddMessage(ThreadSafeMessage message) {
    // Turns away values outside the enumeration, which would otherwise land in the child's queue.
    if (message.Destination != Thread::Main && message.Destination != Thread::Child) return false;
    (message.Destination == Thread::Main ? s_messagesToMainThread : s_messagesToChildThread).Add(std::move(message));
    return true;
}

std::optional<ThreadSafeMessage> ThreadSafeMessaging::TryGetPendingMainThreadMessage() {
    return s_messagesToMainThread.Take();
}

std::optional<ThreadSafeMessage> ThreadSafeMessaging::TryGetPendingChildThreadMessage() {
    return s_messagesToChildThread.Take();
}

void ThreadSafeMessaging::EmptyQueues() {
    // The queues are cleared one after the other, not as one step.
    s_messagesToMainThread.Clear();
    s_messagesToChildThread.Clear();
}

}  // namespace QM::Automation
