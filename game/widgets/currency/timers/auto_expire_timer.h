#pragma once

#include <optional>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/types/type_info.h"
#include "game/core/text/date_time_helper.h"
#include "game/meta/store/items/expiry_timer.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/timers/front_end_timer.h"

// A countdown with a caption, in whose place another label stands once the time is up.
class AutoExpireTimer : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AutoExpireTimer>& type);

    void SetupFromEndTime(QM::DateTime endTime);  // hidden without the server's clock
    void SetupFromStoreItem(const ExpiryTimer& item);
    void ShowTimer(QM::DateTime expiryTime);
    void ShowExpired();
    void Hide();

    void OnUpdate() override;

    engine::Ref<engine::SceneObject> m_timerRoot;
    engine::Ref<UIText> m_activeTimerLabel;
    engine::Ref<FrontEndTimer> m_timer;
    engine::Ref<UIText> m_expiredTimerLabel;

private:
    void ShowLabels(bool running);

    std::optional<QM::DateTime> m_expiryTime;  // while it runs
};
