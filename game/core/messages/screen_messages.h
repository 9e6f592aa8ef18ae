#pragma once

#include "game/core/messages/messaging.h"

// What screens and dialogs tell those below the interface, such as the audio director.

class BaseScreen;
class DialogInstance;

namespace Messages {
inline constexpr QM::Message<BaseScreen*> OnScrnShowStart{"OnScrnShowStart"};
inline constexpr QM::Message<BaseScreen*> OnScrnHideCompl{"OnScrnHideCompl"};
inline constexpr QM::Message<DialogInstance*> OnDialogOpened{"OnDialogOpened"};
inline constexpr QM::Message<DialogInstance*> OnDialogClosed{"OnDialogClosed"};
}  // namespace Messages
