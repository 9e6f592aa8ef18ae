#pragma once

#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/battleview/hand/action_button.h"
#include "game/battleview/hand/card.h"
#include "game/battleview/hand/resource_bar.h"
#include "game/core/messages/listening.h"
#include "game/core/messages/messaging.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/sim/entities/entity_handle.h"
#include "game/ui/tweens/tweener.h"

// From the tutorial.
namespace Messages {
inline constexpr QM::Message<int, int, int> OnFTUE_LockInputToCardSlots{"OnFTUE_LockInputToCardSlots"};  // -1: none
inline constexpr QM::Message<std::string> OnFTUE_LockInputToUnit{"OnFTUE_LockInputToUnit"};
inline constexpr QM::Message<> OnFTUE_UnlockInputToCardSlots{"OnFTUE_UnlockInputToCardSlots"};
}  // namespace Messages

// A player's hand on the screen: a button for each slot, the next card, and the resource bar.
class HUDActionBar : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDActionBar>& type);

    void InitForDeck(PlayerDeck& deck);
    void ResetBar();
    void RefreshNextCard();
    void SetHUDState(HUDState state);
    void ShowActionBar(bool showPanel, bool showCards, bool instant);

    const std::vector<engine::Ref<HUDActionButton>>& Buttons() const { return m_buttons; }
    HUDActionButton* GetButtonForUnit(const std::string& unitId) const;

    void LockInputToCardSlots(int a, int b, int c);
    void LockInputToUnit(const std::string& unitId);  // nothing when it isn't in the hand
    void UnlockInputToCardSlots();

    void OnCreated() override;
    void OnUpdate() override { UpdateBonusCardState(); }
    void OnDestroyed() override;

private:
    void AddButton(PlayerDeck::CardSlot& slot);
    void RemoveAllButtons();
    void UpdateBonusCardState();

    engine::Ref<HUDActionButton> m_heroActionButtonTemplate;
    engine::Ref<engine::SceneObject> m_heroActionButtonParent;
    engine::Ref<HUDResourceBar> m_heroResourceBar;
    engine::Ref<HUDCard> m_nextCard;
    engine::Ref<Tweener> m_mainShowHideTweener;
    engine::Ref<Tweener> m_cardsShowHideTweener;
    engine::Ref<Tweener> m_scaleToFitBonusCardTweener;

    std::vector<engine::Ref<HUDActionButton>> m_buttons;
    bool m_bonusCardVisible = false;
    EntityHandle m_deck;
    QM::Listening m_listening;
};
