#pragma once

#include <string>

#include "game/battleview/hand/card.h"

// A card of the hand on a loading screen. A clip may turn it over to its ability.
class LoadingScreenHUDCard : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LoadingScreenHUDCard>& type);

    void OnCreated() override;
    void OnEnabled() override;
    void OnUpdate() override;

private:
    void SetUpCard();

    engine::Ref<HUDCard> m_card;
    std::string m_unitId;
    bool m_showAbilityFromAnim = false;

    bool m_reachedTooEarly = false;  // before the cards' pictures were known
};
