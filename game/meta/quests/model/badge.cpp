#include "game/meta/quests/model/badge.h"

#include "game/player/model/player_messages.h"
#include "game/ui/screens/screen_manager.h"

void RefreshQuestsBadge() {
    constexpr const char* c_page = "QuestsScreen";
    if (ScreenManager::IsInstanceCreated() && ScreenManager::Instance()->GetLoadedScreenByName(c_page)) {
        Messaging::Dispatch(Messages::OnFENotificationCountChange, c_page);
    }
}
