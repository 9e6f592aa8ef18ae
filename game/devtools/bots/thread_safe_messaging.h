#pragma once

#include <optional>
#include <string>

namespace QM::Automation {

enum class Message { StartBehaviourTree, BehaviourTreeStatusUpdate, StopBehaviourTree, BehaviourTreeCrashed, Analytic };
enum class Thread { Main, Child };

struct ThreadSafeMessage {
    Automation::Message Message = Automation::Message::StartBehaviourTree;
    Thread Sender = Thread::Main;
    Thread Destination = Thread::Child;
    std::string MessageDetails = {};
};

// Messages between the main thread and one other, in the order of their sending. Any thread may call all but
// EmptyQueues, which is for when neither uses them.
class ThreadSafeMessaging {
public:
    static bool TryAddMessage(ThreadSafeMessage message);  // false: to nobody
    static std::optional<ThreadSafeMessage> TryGetPendingMainThreadMessage();
    static std::optional<ThreadSafeMessage> TryGetPendingChildThreadMessage();
    static void EmptyQueues();
};

}  // namespace QM::Automation
