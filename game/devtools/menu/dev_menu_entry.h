#pragma once

#include "engine/objects/component.h"

// Home's button that opens the developers' menu.
class DevMenuEntry : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DevMenuEntry>& type);

    static void AddToHome();  // from its next loading on; and says how the training is skipped
    void Open();              // adds the menu to the screens first
};
