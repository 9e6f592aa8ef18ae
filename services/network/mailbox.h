#pragma once

#include <atomic>
#include <deque>
#include <mutex>
#include <optional>
#include <string>

#include "services/backend/transport.h"

namespace services {

// Messages on their way from one thread to another.
class MessageQueue {
public:
    struct Message {
        std::string bytes;
        Delivery delivery = Delivery::Reliable;
    };

    // False when nobody has fetched for so long that it is full.
    bool Put(Message message) {
        const std::lock_guard lock(m_mutex);
        if (m_bytes > c_mostBytes) return false;
        m_bytes += message.bytes.size() + sizeof(Message);
        m_messages.push_back(std::move(message));
        return true;
    }
    std::optional<Message> Take() {
        const std::lock_guard lock(m_mutex);
        if (m_messages.empty()) return std::nullopt;
        Message message = std::move(m_messages.front());
        m_messages.pop_front();
        m_bytes -= message.bytes.size() + sizeof(Message);
        return message;
    }
    bool IsEmpty() const {
        const std::lock_guard lock(m_mutex);
        return m_messages.empty();
    }

private:
    static constexpr size_t c_mostBytes = 32 * 1024 * 1024;

    mutable std::mutex m_mutex;
    std::deque<Message> m_messages;
    size_t m_bytes = 0;
};

// What a channel shares with the thread that works its socket.
struct Mailbox {
    MessageQueue incoming;
    MessageQueue outgoing;
    std::atomic<bool> lost = false;       // nothing more comes in
    std::atomic<bool> abandoned = false;  // nothing more goes out: close after the rest
};

}  // namespace services
