/*
 * Plays cards with the finger. A turn first waits, then takes the button that a running count of
 * tries points at, and drags its card to a spot on the line between the two generals. The count
 * stands still while a card is being saved for, and a second count takes in each card that is
 * pending after its drag.
 */
#include "tests/game/client/journeys/card_player.h"

#include "game/battleview/hand/action_bar.h"
#include "game/battleview/hand/action_button.h"
#include "game/battleview/hud_parts.h"
#include "game/match/flow/game_manager.h"
#include "game/units/kinds/general_unit.h"
#include "tests/game/client/application/real_client.h"

namespace {

constexpr double c_timeToThink = 0.4;

// Of the way from the own general to the other.
constexpr float c_beforeOwnTower = 0.33f;
// With the generals at -10 and 10, a strike goes to 6 and a troop to -3.4.
constexpr float c_atOtherTower = 0.8f;

// Empty without both generals and a camera; the turn then ends without a drag.
std::optional<engine::Vec2> PixelAlongTheField(float share) {
    const GeneralUnit* const own = SidePlayer(true)->GetGeneralUnit();
    const GeneralUnit* const other = SidePlayer(false)->GetGeneralUnit();
    if (!own || !other || !BattleCamera()) return std::nullopt;
    const engine::Vec3 from = own->transform().Position();
    const engine::Vec3 pixel = BattleCamera()->WorldToScreen(from + (other->transform().Position() - from) * share);
    return engine::Vec2{pixel.x, pixel.y};
}

}  // namespace

void CardPlayer::TakeATurn() {
    RealClient::Wait(c_timeToThink);
    const auto* const hand = engine::Scenes::FindFirst<HUDActionBar>();
    if (!hand || !GameManager::Instance()->IsInGameplayState() || hand->Buttons().empty()) return;

    // It saves up for the card whose turn it is, or only the cheap ones would ever be played.
    const engine::Ref<HUDActionButton> button = hand->Buttons()[m_tries % hand->Buttons().size()];
    const bool holdsACard = button && button->ContainsCard();
    if (holdsACard && button->CardSlot()->GetResourcePercent() < 1) return;
    // From here on the turn is used up, played or not: with 4 buttons, try 6 is slot 2 and try 7
    // is slot 3.
    ++m_tries;
    if (!holdsACard || !button->CardSlot()->CanPlayCard() || !RealClient::IsInReach(button->sceneObject())) return;

    const PlayerDeck::CardSlot& card = *button->CardSlot();
    const bool strikes = card.IsHeroAbility() || card.CardUnitType() == UnitDefinition::UnitType::Spell;
    const std::optional<engine::Vec2> target = PixelAlongTheField(strikes ? c_atOtherTower : c_beforeOwnTower);
    if (!target) return;
    RealClient::Drag(RealClient::MiddleOf(button->sceneObject()), *target);
    if (button && button->CardIsPending()) ++m_cardsPlayed;
}
