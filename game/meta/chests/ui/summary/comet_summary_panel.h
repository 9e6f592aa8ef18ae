#pragma once

#include <string>

#include "engine/objects/component.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/currency/cost.h"

// All that an opened chest gave, at its end.
class CometSummaryPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometSummaryPanel>& type);

    // Tells what "get another" costs, and the running offer behind that price; none and empty where there is none.
    void InitSummary(const CometScreenPayload* payload, UICostPtr& displayedCost, std::string& displayedOfferId);
    void CleanupSummary();

private:
    engine::Ref<UIText> m_rewards;
};
