#pragma once

#include <string_view>

#include "engine/canvas/canvas.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_module.h"
#include "engine/canvas/raycaster.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player_input_handler.h"

// What a match on one device needs, whoever watches it.
namespace LocalMatch {

// Both sides hold these cards, and the other one does nothing.
inline void Prepare(const DeckData& deck, int tier = 1, int playerIdx = 0) {
    GameManager& match = *GameManager::Instance();
    QM::QMDataObject settings(std::string_view("{\"matchTier\": " + std::to_string(tier) + "}"));
    match.ApplyGameSettingsFromServer(settings, false);
    MatchConfiguration config =
        MatchConfigurationLibrary::Instance()->Lookup(MatchConfigurationLibrary::MatchEntryPoint::LocalPvp);
    config.m_remotePlayerType = MatchConfiguration::MatchPlayer::Human;
    config.m_botInitData.botDeck = deck;
    config.m_offlineLocalPlayerIdx = playerIdx;
    match.PrepareGame(LockstepManager::Mode::Singleplayer, config, {}, 7);
}

// Shows the first card of the hand.
class FirstCard : public engine::CanvasComponent, public CardButton {
public:
    static void Describe(engine::TypeBuilder<FirstCard>& type) { type.Class<CanvasComponent>("FirstCard"); }
    PlayerDeck::CardSlot& GetCardSlot() const override {
        return *GameManager::Instance()->GetLocalPlayer()->Deck()->Hand().front();
    }
    void SelectCard() override { GetCardSlot().Select(true); }
};

// Its button is the bottom edge of the screen.
inline void ShowFirstCard() {
    engine::SceneObject& canvas = engine::SceneObject::New("canvas");
    canvas.AddComponent<engine::RectTransform>();
    canvas.AddComponent<engine::Canvas>();
    canvas.AddComponent<engine::CanvasRaycaster>();
    engine::SceneObject& events = engine::SceneObject::New("events");
    events.AddComponent<engine::EventSystem>();
    events.AddComponent<engine::InputModule>();
    engine::SceneObject& card = engine::SceneObject::New("card", &canvas);
    auto& place = card.AddComponent<engine::RectTransform>();
    place.SetAnchorMin({0, 0});
    place.SetAnchorMax({1, 0});
    place.SetPivot({0, 0});
    place.SetSizeDelta({0, 40});
    card.AddComponent<engine::Image>();
    card.AddComponent<FirstCard>();
}

}  // namespace LocalMatch
