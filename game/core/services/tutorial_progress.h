#pragma once

#include <string>
#include <vector>

#include "game/core/messages/messaging.h"
#include "game/core/services/installed.h"

namespace Messages {
inline constexpr QM::Message<std::string> OnRequestTriggerTutorial{
    "OnRequestTriggerTutorial"};  // what the player just did
inline constexpr QM::Message<> OnInterruptFTUE{"OnInterruptFTUE"};  // each unfinished set begins anew
}  // namespace Messages

// How far the tutorial is. Without it, everything is learnt.
class TutorialProgress : public QM::Installed<TutorialProgress> {
public:
    virtual ~TutorialProgress() = default;

    virtual bool IsRunning() const { return false; }  // its engine, also when there is nothing left to teach
    virtual bool IsSetComplete(const std::string& /*setName*/) const { return true; }
    virtual bool IsLastSetComplete() const { return true; }
    virtual std::string EarliestIncompleteSet() const { return {}; }
    virtual bool IsSavePending() const { return false; }  // the server hasn't confirmed the progress yet
    virtual std::vector<std::string> TakeCustomDeckOrder() { return {}; }  // for the first deck of its next match
    virtual bool WasSkipped() const { return false; }
    virtual void ClearSkipped() {}
};
