#pragma once

#include <optional>
#include <string>

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/core/pools/non_alloc_utils.h"
#include "game/core/text/date_time_helper.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/timers/time_left.h"

std::string CountdownText(TimeLeft left);  // "27h 4m 9s"

// A lighter countdown, always in hours, minutes and seconds. It is empty without the server's clock.
class FrontEndCountdownWidget : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FrontEndCountdownWidget>& type);

    void OnUpdate() override;

    QM::DateTime EndTime;

private:
    engine::Ref<UIText> m_text;
    std::optional<double> m_secondsRemainingLastFrame;
    QM::NonAllocUtils::CountdownString m_countdownString;
};
