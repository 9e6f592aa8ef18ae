#pragma once

#include <memory>

#include "game/core/messages/messaging.h"

// What screens and dialogs tell those below the interface, such as the audio director.

class BaseScreen;
class UnitContainerFrontEnd;
template <class UIType = void, class DataType = void>
class DialogInstance;
using DialogInstancePtr = std::shared_ptr<DialogInstance<>>;

namespace Messages {
inline constexpr QM::Message<BaseScreen*> OnScrnShowStart{"OnScrnShowStart"};
inline constexpr QM::Message<BaseScreen*> OnScrnHideCompl{"OnScrnHideCompl"};
inline constexpr QM::Message<> OnShowHomeScreen{"OnShowHomeScreen"};
inline constexpr QM::Message<DialogInstancePtr> OnDialogOpened{"OnDialogOpened"};  // it has begun to come in
inline constexpr QM::Message<DialogInstancePtr> OnDialogClosed{"OnDialogClosed"};  // it has begun to go
inline constexpr QM::Message<UnitContainerFrontEnd*> OnCharacterStageLoaded{"OnCharacterStageLoaded"};  // a unit stands
}  // namespace Messages
