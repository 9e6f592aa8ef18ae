#include "game/frontend/deck/deck_types.h"

#include "engine/types/type_info.h"
#include "game/frontend/cards/mini_cards.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/frontend/deck/panels.h"
#include "game/frontend/details/camera_controller.h"
#include "game/frontend/details/capture_button.h"
#include "game/frontend/details/details_screen.h"
#include "game/frontend/rewards/reward_panels.h"
#include "game/frontend/rewards/rewards_list.h"

namespace {

template <class... Classes>
void AddToDeck() {
    (engine::TypeRegistry::Add<Classes>(), ...);
}

}  // namespace

void AddCardsAndDeckTypes() {
    AddToDeck<SimpleFrontEndCardView, MicroFrontEndCardView, MiniDeckDisplay, UnitTooltip>();
    AddToDeck<FrontEndCard, FrontEndCardList, DraggableCard, DragReceiverCard>();
    AddToDeck<BaseDeckPanel, DeckSquadPanel, DeckInventoryPanel, PlayerScrollListener>();
    AddToDeck<UnitDetailsScreen, UnitDetailsCameraController, UpgradeButtonController, UpgradeLevelButtonController>();
    AddToDeck<UnitDetailsARCaptureButton, BoneController>();
    AddToDeck<ContentInfoCurrency, ContentInfoUnit, UIRewardsList, UIRewardsTooltipDisplayer>();
    AddToDeck<UIRewardChoicePanel, UIDialog_RewardSuccess>();
}
