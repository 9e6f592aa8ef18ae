#include "game/frontend/deck/deck_types.h"

#include "engine/types/type_info.h"
#include "game/frontend/cards/mini_cards.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/frontend/deck/panels.h"
#include "game/frontend/details/camera_controller.h"
#include "game/frontend/details/capture_button.h"
#include "game/frontend/details/details_screen.h"
#include "game/frontend/rewards/content_info_cards.h"
#include "game/frontend/rewards/content_info_instant_gacha.h"
#include "game/frontend/rewards/reward_panels.h"
#include "game/frontend/rewards/rewards_list.h"

void AddCardsAndDeckTypes() {
    engine::TypeRegistry::Add<SimpleFrontEndCardView, MicroFrontEndCardView, MiniDeckDisplay, UnitTooltip>();
    engine::TypeRegistry::Add<FrontEndCard, FrontEndCardList, DraggableCard, DragReceiverCard>();
    engine::TypeRegistry::Add<BaseDeckPanel, DeckSquadPanel, DeckInventoryPanel, PlayerScrollListener>();
    engine::TypeRegistry::Add<UnitDetailsScreen, UnitDetailsCameraController, UpgradeButtonController,
                              UpgradeLevelButtonController>();
    engine::TypeRegistry::Add<UnitDetailsARCaptureButton>();
    engine::TypeRegistry::Add<ContentInfoCurrency, ContentInfoUnit, ContentInfoGachaCard, ContentInfoUnitChance,
                              ContentInfoUnitChance_OLD, ContentInfoInstantGacha>();
    engine::TypeRegistry::Add<UIRewardsList, UIRewardsTooltipDisplayer>();
    engine::TypeRegistry::Add<UIRewardChoicePanel, UIDialog_RewardSuccess>();
}
