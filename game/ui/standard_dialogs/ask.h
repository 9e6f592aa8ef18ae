#pragma once

#include <array>
#include <functional>
#include <memory>

#include "game/ui/standard_dialogs/general.h"
#include "game/ui/text/wording.h"

// A button of a question, and what it means.
struct QuestionButton {
    Wording text;
    bool isYes = false;
};
inline QuestionButton Yes(Wording text) {
    return {std::move(text), true};
}
inline QuestionButton No(Wording text) {
    return {std::move(text), false};
}

struct Question {
    Wording title = {};
    Wording subtitle = {};
    Wording body = {};
    std::array<QuestionButton, 2> buttons = {};  // from left to right; the first is the golden one
    bool canBeClosed = false;                    // by a button in its corner
};

// Shows a DialogDefinition_General next:
//
//     Ask({.title = "STR_WARNING", .body = "STR_DATA_LOSS_RISK", .buttons = {No("STR_NO"), Yes("STR_YES")}},
//         [](bool yes) { ... });
//
// Whoever closes it without a button says no. Who must tell these apart, or needs pictures, uses the definition itself.
std::shared_ptr<DialogInstance_General> Ask(const Question& question, std::function<void(bool yes)> answered = {});
