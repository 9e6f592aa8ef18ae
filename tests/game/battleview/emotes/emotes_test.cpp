#include <gmock/gmock.h>

#include <string>

#include "engine/objects/layers.h"
#include "engine/objects/scene.h"
#include "game/battleview/emotes/emote.h"
#include "game/battleview/hand/card.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/hud_parts.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/units/kinds/unit_base.h"
#include "tests/game/battleview/hud/battle_hud.h"

namespace {

TEST_F(BattleHUD, TwoQuickEmotesCloseThePickerForAWhile) {
    BeginQuiet(Footmen(), [](MatchConfiguration& config) { config.m_type = MatchConfiguration::MatchType::Ranked; });
    EXPECT_EQ(Named("Toggle").Layer(), engine::LayerByName("UI"));
    for (const int entry : {0, 7}) {
        for (int click = 0; click < 2; ++click) Tap(Named("Toggle"));  // a double one opens it, too
        RunFor(0.4f);
        ASSERT_EQ(HUD::Instance()->State(), HUDState::EmotePick);
        LeavePicture("emotes");
        Tap(Named("Entries").Child(entry));
        HUD::Instance()->ShowEmote(SidePlayer(false)->Emotes().at(9 - entry), *SidePlayer(false));
        RunFor(0.6f);
        EXPECT_EQ(Named("BubbleLocal").GetComponent<HUDEmoteActive>()->EmoteId(),
                  SidePlayer(true)->Emotes().at(entry).emoteId);
    }
    PlayerDeck::CardSlot& card = *SidePlayer(true)->Deck()->Hand().front();
    ASSERT_TRUE(card.CanPlayCard());
    card.Select(true);
    Tap(Named("Toggle"));
    EXPECT_EQ(HUD::Instance()->State(), HUDState::InGame);
    EXPECT_FALSE(card.ActionPending()) << "it would stand behind the button";
    RunFor(10);
    EXPECT_EQ(engine::Scenes::FindFirst<HUDEmoteActive>(), nullptr);
    Tap(Named("Toggle"));
    EXPECT_EQ(HUD::Instance()->State(), HUDState::EmotePick);

    HUD::Instance()->ShowEmote({"unheardOf", EmoteType::Icon}, *SidePlayer(false));
    RunFor(0.6f);
    EXPECT_TRUE(The<HUDEmoteActive>().ArtIsReadyForDisplay()) << "it is shown without its icon";
    std::erase_if(errors, [](const std::string& error) { return error.find("unheardOf") != std::string::npos; });
}

}  // namespace
