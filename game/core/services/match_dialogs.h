#pragma once

#include <functional>
#include <string>

#include "game/core/services/installed.h"

// The dialogs that a match shows; it knows nothing else of the interface. Without any, each is dismissed at once.
class MatchDialogs : public QM::Installed<MatchDialogs> {
public:
    using Answered = std::function<void(const std::string& choice)>;

    virtual ~MatchDialogs() = default;

    // All four are text ids; the subtitle may be empty.
    virtual void EnqueueGeneralDialog(const std::string& /*title*/, const std::string& /*subtitle*/,
                                      const std::string& /*body*/, const std::string& /*button*/, Answered answered) {
        if (answered) answered({});
    }
    virtual void Enqueue(const std::string& /*dialogDefinition*/, Answered answered) { answered({}); }
    virtual bool IsDialogActive() const { return false; }
};
