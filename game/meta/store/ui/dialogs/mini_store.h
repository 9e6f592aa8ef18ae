#pragma once

#include "game/ui/dialogs/dialog.h"

// Opened for more of a currency. Without a store it says that nothing is on offer.
class UIDialog_MiniStore : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_MiniStore>& type) { type.Class<UIDialog>("UIDialog_MiniStore"); }
};
