/*
 * Keeps the listeners of each message id in the order they were added and passes messages on to
 * them. AddListener lets only one signature in for each id, and Dispatch compares it again with
 * what was sent. Dispatch works on a copy from GetListeners, so a callback may add or remove
 * listeners while a message is under way.
 */
#include "game/core/messages/message_table.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/objects/scene_object.h"

namespace QM {

namespace {

// What the bus ignores without an error is worth a look while the game is being made.
void Note([[maybe_unused]] std::string_view messageId, [[maybe_unused]] std::string_view what,
          [[maybe_unused]] std::string_view detail = {}) {
#ifdef CORVANE_CHECKS
    std::string line = "Message \"";
    line.append(messageId).append("\": ").append(what).append(detail);
    engine::Log(engine::LogLevel::Warning, line);
#endif
}

}  // namespace

bool MessagingCallback::IsValid() const {
    const engine::Object* const target = Life().Get();
    if (!target) return false;
    // A scene object also has to be active; any other target only has to be alive. The flag must
    // be tested before the cast, which checks nothing itself.
    return !m_isSceneObject || static_cast<const engine::SceneObject*>(target)->IsActive();
}

void MessageTable::AddListener(std::string_view messageId, const MessagingCallback& callback, bool consumable) {
    if (!callback.Signature()) return Note(messageId, "a callback without target was refused");
    const auto known = m_table.find(messageId);
    // A string is built only for an id that the table doesn't know yet.
    std::vector<MessagingListener>& listeners =
        known != m_table.end() ? known->second : m_table[std::string(messageId)];
    // Or whoever comes with each scene and never says goodbye would pile up here.
    std::erase_if(listeners, [](const MessagingListener& listener) { return listener.callback.HasDied(); });
    // The first listener stands for all, since no other signature gets in beside it. The dead are
    // gone by now, so they can't hold the id to an old signature.
    if (!listeners.empty() && listeners.front().callback.Signature() != callback.Signature()) {
        return Note(messageId, "refused, because it has others than ", callback.Signature()->name);
    }
    const bool isDuplicate = std::any_of(listeners.begin(), listeners.end(), [&](const MessagingListener& listener) {
        return listener.callback == callback;
    });
    // For a callback that is already known the first entry stays, with the consumable it was added
    // with.
    if (!isDuplicate) listeners.push_back({callback, consumable});
}

void MessageTable::RemoveListener(std::string_view messageId, const MessagingCallback& callback) {
    const auto known = m_table.find(messageId);
    if (known == m_table.end()) return;
    std::vector<MessagingListener>& listeners = known->second;
    const auto found = std::find_if(listeners.begin(), listeners.end(),
                                    [&](const MessagingListener& listener) { return listener.callback == callback; });
    // Erasing one is enough, because AddListener keeps out duplicates.
    if (found != listeners.end()) listeners.erase(found);
}

void MessageTable::RemoveAllListeners(std::string_view messageId) {
    const auto known = m_table.find(messageId);
    if (known != m_table.end()) known->second.clear();
}

void MessageTable::RemoveTarget(const engine::Object& life) {
    for (auto& [id, listeners] : m_table) {
        std::erase_if(listeners, [&](const MessagingListener& listener) { return listener.callback.IsBoundTo(life); });
    }
}

// Counts the dead and the inactive too, as long as they are in the table.
std::size_t MessageTable::ListenerCount() const {
    std::size_t count = 0;
    for (const auto& [id, listeners] : m_table) count += listeners.size();
    return count;
}

std::vector<MessagingListener> MessageTable::GetListeners(std::string_view messageId) const {
    std::vector<MessagingListener> valid;
    const auto known = m_table.find(messageId);
    if (known == m_table.end()) return valid;
    valid.reserve(known->second.size());
    // Inactive scene objects are only left out of the copy. They stay registered and hear later
    // messages once they are active again.
    std::copy_if(known->second.begin(), known->second.end(), std::back_inserter(valid),
                 [](const MessagingListener& listener) { return listener.callback.IsValid(); });
    return valid;
}

void MessageTable::Dispatch(std::string_view messageId, const MessageSignature& listener,
                            const MessageSignature& consumer, const void* const* arguments) const {
    // The copy is fixed before the first call: a listener added by a callback waits for the next
    // message, and one removed by a callback still hears this one.
    for (const MessagingListener& registered : GetListeners(messageId)) {
        if (!registered.callback.IsAlive()) continue;  // a callback before it destroyed the target
        const MessageSignature* const signature = registered.consumer ? &consumer : &listener;
        // The arguments are untyped pointers, so a callback of another signature would read them
        // as the wrong types.
        if (registered.callback.Signature() != signature) {
            Note(messageId, "not heard, because it was sent to ", signature->name);
            continue;
        }
        try {
            // True ends the dispatch, and the listeners after this one hear nothing.
            if (registered.callback(arguments)) return;
        } catch (const std::exception& error) {
            // A failure stays with its listener, and the loop goes on to the next.
            Note(messageId, "a listener failed: ", error.what());
        } catch (...) {
            Note(messageId, "a listener failed");
        }
    }
}

}  // namespace QM
