#pragma once

#include <gmock/gmock.h>

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/math.h"
#include "engine/objects/scene.h"
#include "game/appflow/offline/offline_match.h"
#include "game/battleview/bars/bar_manager.h"
#include "game/battleview/hand/general_ability_button.h"
#include "game/battleview/hud/hud.h"
#include "game/battleview/notices/messages.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/players/player.h"
#include "game/match/players/player_deck.h"
#include "game/match/surroundings/match_services.h"
#include "game/player/catalogue/deck_data.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/entities/entity.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/health/lockstep_attackable.h"
#include "tests/game/battleview/hud/played_battle.h"

inline constexpr engine::Vec3 c_beforeOwnTower{9, 0, -12};
inline constexpr engine::Vec3 c_onGatePath{-2, 0, -13};

inline DeckData Footmen() {
    return DeckData("generalBrugnarr", {"uFootman", "uArcher", "uLancer", "uDrake", "uGunner"});
}

class BattleHUD : public testing::Test, public PlayedBattle {
public:
    ~BattleHUD() override { EXPECT_THAT(errors, testing::IsEmpty()); }

    void BeginQuiet(DeckData deck = Footmen(), const std::function<void(MatchConfiguration&)>& change = nullptr) {
        Begin(std::move(deck), change);
        RunPastIntro();
        Deck().ResourceBar()->AddResources(Fixed::CreateFromInt(10));
        RunFor(0.2f);
    }
    static HUDBarManager& Bars() { return HUD::Instance()->HealthBarManager(); }
    static HUDMessages& Announced() { return HUD::Instance()->Announcements(); }
    static void Hurt(LockstepEntity& unit, float left) {
        LockstepAttackable& health = *LockstepAttackable::Of(unit);
        health.ApplyAttack(
            AttackInfo(nullptr, health.CurrentHP() - Fixed::CreateFromInt(static_cast<int>(left * health.InitialHP())),
                       HitFXStyle::Normal));
    }

    void BeginReplay(int lastFrame = 0, int winnerPeerId = -1) {
        Begin(Footmen(), [](MatchConfiguration& config) {
            config.m_localPlayerType = config.m_remotePlayerType = MatchConfiguration::MatchPlayer::AI;
        });
        RunUntil([] {
            return Match().IsInResultsState() && engine::Scenes::FindObject("Continue") &&
                   engine::Scenes::FindObject("Versus");
        });
        const QM::QMDataObjectPtr recording = Match().GetReplayRecorder()->Document();
        if (lastFrame > 0) {
            recording->SetValue("numSimulatedFrames", lastFrame);
            recording->SetValue("winnerPeerId", winnerPeerId);
        }
        RunFor(0.5f);
        Tap(Named("Continue"));
        RunUntil([&] { return IsOver(); });

        Match().SetReplay(std::make_shared<GameReplay>(recording));
        Match().PrepareGame(LockstepManager::Mode::Replay,
                            MatchConfigurationLibrary::Instance()->Lookup(EntryPoint::Replay));
        Lead();
    }

    // Plays whatever can be paid for, and the general's ability, up to the results and out of them.
    QM::QMDataObjectPtr PlayWholeMatch() {
        Begin(*OfflineMatch::LoadDeck("A"),
              [](MatchConfiguration& config) { config.m_remotePlayerType = MatchConfiguration::MatchPlayer::AI; });
        for (const char* shot : {"intro_arena", "intro_own", "intro_enemy", "intro_battle"}) {
            RunFor(shot == std::string_view("intro_arena") ? 1.5f : 2.05f);
            LeavePicture(shot);
        }
        RunPastIntro();
        int played = 0;
        int abilities = 0;
        for (int turn = 0; !Match().IsInGameFinishedState(); ++turn) {
            const int slot = turn % PlayerDeck::c_numCardSlots;
            if (The<HUDGeneralAbilityButton>().IsReady() && HUD::IsIn(HUDState::InGame)) {
                LeavePicture("ability_ready");
                Tap(The<HUDGeneralAbilityButton>().sceneObject());
                abilities += Match().GetLocalPlayer()->GetGeneralUnit()->AbilityTriggered();
                RunFor(1);
                LeavePicture("ability");
                RunFor(4);
            } else if (CardAt(slot).ContainsCard() && CardAt(slot).GetCardSlot().CanPlayCard() && turn % 40 < 25) {
                Drag(slot, turn % 3 == 0 ? c_onGatePath : c_beforeOwnTower);
                played += CardAt(slot).CardIsPending();
            }
            RunFor(0.5f);
            if (turn % 50 == 49) LeavePicture("fight_" + std::to_string(turn / 50));
        }
        EXPECT_GT(played, 5);
        EXPECT_GT(abilities, 0);
        RunFor(0.8f);
        LeavePicture("outro");
        RunUntil([] {
            return engine::Scenes::FindObject("Continue") && Match().IsInResultsState() &&
                   engine::Scenes::FindObject("Versus");
        });
        RunFor(0.5f);
        LeavePicture("results");
        const QM::QMDataObjectPtr recording = Match().GetReplayRecorder()->Document();
        Tap(Named("Continue"));
        RunUntil([&] { return IsOver(); });
        EXPECT_EQ(HUD::Instance(), nullptr);
        return recording;
    }
};
