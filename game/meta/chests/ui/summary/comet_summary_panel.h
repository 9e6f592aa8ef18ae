#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/chests/ui/previews/comet_definition_view.h"
#include "game/meta/chests/ui/summary/comet_summary_card_view.h"
#include "game/meta/chests/ui/summary/comet_summary_navigation_buttons.h"

// All that an opened chest gave, at its end. After a free one an advert may multiply one of the rewards.
class CometSummaryPanel : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CometSummaryPanel>& type);

    // Tells what "get another" costs, and the running offer behind that price; none and empty where there is none.
    void InitSummary(const CometScreenPayload* payload, UICostPtr& displayedCost, std::string& displayedOfferId);
    void CleanupSummary();

    void InitSummaryAdverts(const CometScreenPayload& payload);
    void DisableAllAdvertButtons(bool supportsAdvert);
    void OnPeriodicAdvertClicked();

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    engine::Ref<CometSummaryCardView> m_cardView;
    engine::Ref<engine::TimelinePlayer> m_timeline;  // makes the card view active
    engine::Ref<CometSummaryCurrencyRewards> m_currencyRewards;
    engine::Ref<CometSummaryNavigationButtons> m_navigationButtons;
    engine::Ref<engine::SceneObject> m_advertMessageObject;
    engine::Ref<CometDefinitionView> m_cometView;  // what was opened; these two may be missing
    engine::Ref<GenericEventUIView> m_eventView;

    QM::Listening m_listening;
};
