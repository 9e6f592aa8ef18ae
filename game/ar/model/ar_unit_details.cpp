/*
 * Finds the unit details by casting the current screen across to them, so any other screen gives
 * null.
 */
#include "game/ar/model/ar_unit_details.h"

#include "game/ui/screens/base_screen.h"
#include "game/ui/screens/screen_manager.h"

ARUnitDetails* ARUnitDetails::Current() {
    if (!ScreenManager::IsInstanceCreated()) return nullptr;
    return dynamic_cast<ARUnitDetails*>(ScreenManager::Instance()->CurrentScreen());
}
