#include <atomic>
#include <set>
#include <thread>

#include "engine/sound/synthesizer.h"
#include "game/appflow/offline/offline_match.h"
#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/music/music_controller.h"
#include "game/audio/playback/audio_object.h"
#include "game/audio/playback/audio_object_pool.h"
#include "game/audio/reactions/audio_director.h"
#include "game/client/game_types.h"
#include "game/client/offline_sound.h"
#include "game/match/arena/capture_point.h"
#include "game/match/flow/match_messages.h"
#include "game/match/placement/view.h"
#include "game/match/players/player.h"
#include "game/sim/entities/entity_manager.h"
#include "game/sim/replay/replay.h"
#include "game/units/attacks/attack_info.h"
#include "game/units/health/lockstep_attackable.h"
#include "game/units/kinds/general_unit.h"
#include "game/units/stats/unit_container.h"
#include "tests/engine/sound/hearing.h"
#include "tests/game/client/effects/cast_battle.h"

namespace {

class GameSound : public testing::Test, public Hearing {
protected:
    GameSound() {
        RegisterGameTypes();
        engine::Content::Open();
    }

    static std::unique_ptr<OfflineMatch> SeedSeven() {
        engine::Content::Open();
        auto match = std::make_unique<OfflineMatch>(
            OfflineMatch::Setup{7, {*OfflineMatch::LoadDeck("A"), *OfflineMatch::LoadDeck("B")}});
        match->ShowArena();
        return match;
    }
    void LoadSound() {
        Listen();
        LoadOfflineMatchSound([this] { Pass(frame); });
    }
    static void Play(OfflineMatch& match, double seconds) {
        for (double time = 0; time < seconds; time += OfflineMatch::c_frameSeconds)
            match.RunFrame(OfflineMatch::c_frameSeconds);
    }
    // What all controllers of the content define.
    static std::vector<AudioItem> AllItems() {
        std::vector<AudioItem> items;
        for (const std::string& path : engine::Content::Paths("audio")) {
            const auto* const object = dynamic_cast<engine::SceneObject*>(engine::Content::Load(path));
            const auto* const controller = object ? object->GetComponent<AudioController>() : nullptr;
            if (!controller) continue;
            for (const AudioCategory& category : controller->Categories()) {
                items.insert(items.end(), category.items.begin(), category.items.end());
            }
        }
        return items;
    }
};

testing::AssertionResult SoundsWhole(const engine::Score& score) {
    const auto [samples, silentNotes] = engine::RenderScore(score);
    if (!silentNotes.empty()) return testing::AssertionFailure() << "silent: " << silentNotes[0];
    if (samples.Loudness() < -35) return testing::AssertionFailure() << "only " << samples.Loudness() << " dB";
    if (score.loops) return IsSeamless(samples);
    const double end = samples.Peak(samples.Seconds() - 0.0005);
    return end < -45 ? testing::AssertionSuccess() : testing::AssertionFailure() << "it ends at " << end << " dB";
}

TEST_F(GameSound, EveryScoreIsHeardAndEndsOrLoopsWithoutAStep) {
    std::map<const engine::Score*, std::string> named;
    for (const std::string& path : engine::Content::Paths("audio")) {
        const auto* const clip = dynamic_cast<engine::AudioClip*>(engine::Content::Load(path));
        if (clip && clip->GetScore() && !clip->GetScore()->parts.empty()) named.emplace(clip->GetScore(), path);
    }
    for (const AudioItem& item : AllItems()) {
        for (const AudioSubItem& subItem : item.clips) {
            const engine::Score* const score = subItem.clip->GetScore();
            if (score) named.emplace(score, item.id);
            EXPECT_TRUE(!score || score->loops == item.loop) << item.id;
        }
    }
    EXPECT_GT(named.size(), 200u);

    const std::vector scores(named.begin(), named.end());
    std::atomic<std::size_t> next = 0;
    std::array<std::jthread, 4> workers;
    for (std::jthread& worker : workers) {
        worker = std::jthread([&] {
            for (std::size_t i; (i = next++) < scores.size();)
                EXPECT_TRUE(SoundsWhole(*scores[i].first)) << scores[i].second;
        });
    }
}

TEST_F(GameSound, SeedSevenSoundsTheSameTwiceAndIsTheSameMatchUnheard) {
    auto match = SeedSeven();
    LoadSound();
    std::set<std::string> heard;
    std::string actionLayer = "-";
    while (match->RunFrame(OfflineMatch::c_frameSeconds)) {
        for (const auto& sound : AudioObjectPool::InUse()) heard.insert(sound->AudioID());
        const char state = MusicController::Instance()->GetMusicLayer("Action")->IsPlaying() ? '+' : '-';
        if (state != actionLayer.back()) actionLayer += state;
    }
    const OfflineMatch::Result result = match->GetResult();
    EXPECT_THAT(AudioController::UndefinedIDs(), testing::IsEmpty());
    EXPECT_LT(engine::AudioOutput::LimitedShare(), 0.01);
    const engine::Samples mix = Mix();
    EXPECT_LT(mix.Peak(), -1);
    EXPECT_THAT(actionLayer, testing::StartsWith("-+-+-"));
    EXPECT_THAT(heard, testing::IsSupersetOf({"Ambience", "Meadow_Bird", "generalBrugnarr_VO_Entrance",
                                              "uFootman_Spawn", "uFootman_Attack", "uFootman_Death", "Step_Foot",
                                              "Impact_Summon_Ally", "Gameplay_Hero_Played"}));
    match.reset();

    match = SeedSeven();
    LoadSound();
    match->Run();
    EXPECT_TRUE(Mix().values == mix.values);
    match.reset();

    match = SeedSeven();
    EXPECT_EQ(match->Run().stateHash, result.stateHash);
    EXPECT_FALSE(AudioDirector_QM::IsInstanceCreated());
    match.reset();

    engine::Content::Open();
    OfflineMatch replay(std::make_shared<GameReplay>(result.recording));
    EXPECT_EQ(replay.Run().divergence, "");
    EXPECT_EQ(replay.GetResult().stateHash, result.stateHash);
}

TEST_F(GameSound, ACardWithoutSoundsOfItsOwnHasItsKinds) {
    const auto match = SeedSeven();
    engine::Loop::RunFrame(0);  // opens the bundles of the decks
    dynamic_cast<UnitContainer&>(*engine::Content::Load("units/containers/uFootman")).m_audioController = {};
    LoadOfflineMatchSound([this] { Pass(frame); });
    std::set<std::string> heard;
    while (match->RunFrame(OfflineMatch::c_frameSeconds)) {
        for (const auto& sound : AudioObjectPool::InUse()) heard.insert(sound->AudioID());
    }
    EXPECT_THAT(heard, testing::IsSupersetOf({"Troop_Spawn", "Troop_Attack", "Troop_Death"}));
    EXPECT_THAT(AudioController::UndefinedIDs(), testing::IsEmpty());
}

TEST_F(GameSound, TheCardsOfEveryDeckAreHeardAsTheyArePlayed) {
    for (const std::string& path : engine::Content::Paths("resources/decks")) {
        engine::Content::Open();
        const DeckData deck = *OfflineMatch::LoadDeck(path.substr(path.rfind('/') + 1));
        OfflineMatch match({1, {deck, deck}});
        LoadOfflineMatchSound([this] { Pass(frame); });
        std::set<std::string> heard, played;
        while (match.RunFrame(OfflineMatch::c_frameSeconds)) {
            for (const auto& sound : AudioObjectPool::InUse()) heard.insert(sound->AudioID());
            const auto* const entities = LockstepManager::Instance()->EntityManager();
            if (!entities) continue;
            for (const LockstepEntity* entity : entities->GetEntities()) {
                const std::string id = entity->UnitId() + "_Spawn";
                const bool isCard = std::ranges::count(deck.UnitIds(), entity->UnitId()) > 0;
                if (isCard && AudioController::IsValidAudioID(id)) played.insert(id);
            }
        }
        EXPECT_GT(played.size(), 3u) << path;
        EXPECT_THAT(heard, testing::IsSupersetOf(played)) << path;
        EXPECT_THAT(AudioController::UndefinedIDs(), testing::IsEmpty()) << path;
    }
}

TEST_F(GameSound, WhatAPersonDoesInAMatchIsAnswered) {
    const auto match = SeedSeven();
    LoadOfflineMatchSound([this] { Pass(frame); });
    Play(*match, 9);
    Player& player = *GameManager::Instance()->GetLocalPlayer();
    BattleSound& sound = BattleSound::Get();
    const std::pair<std::function<void()>, const char*> events[] = {
        {[&] { sound.OnCardSelected(true); }, "Gameplay_CardSelected"},
        {[&] { sound.PlayCardPlacementAudioLoop(); }, "Gameplay_CardPlaying_Loop"},
        {[&] { sound.OnCardSelected(false), sound.PlayCardPlacementAudioLoop(); }, "Gameplay_CardDeselected"},
        {[&] { sound.PlayCardPlacementResultAudio(PlacementResult::Failed); }, "Gameplay_CardPlayed_Failed"},
        {[&] { sound.PlayCardPlacementResultAudio(PlacementResult::Cancelled); }, "Gameplay_CardPlayed_Cancelled"},
        {[&] { sound.PlayCardPlacementResultAudio(PlacementResult::Success); }, "Gameplay_CardPlayed_Success"},
        {[&] { Messaging::Dispatch(Messages::OnResourceCountChange, false); }, "Resource_TickUp"},
        {[&] { Messaging::Dispatch(Messages::OnResourceCountChange, true); }, "Resource_Full"},
        {[&] { Messaging::Dispatch(Messages::OnPointOwnershipChange, &player); }, "generalBrugnarr_VO_PortalCaptured"},
        {[&] { AudioDirector::Instance()->PlayBaseImpactAudio(*player.GetGeneralUnit()); }, "Impact_General_Ally"},
        {[&] { Messaging::Dispatch(Messages::OnMatchEnded, nullptr); }, "Gameplay_BattleTie"}};
    for (const auto& [event, id] : events) {
        event();
        EXPECT_EQ(AudioObjectPool::InUse().back()->AudioID(), id);
    }
    EXPECT_THAT(AudioController::UndefinedIDs(), testing::IsEmpty());

    // Of two points in one moment only the first has a stinger.
    Messaging::Dispatch(Messages::OnScoreChanged, player.Faction(), 2, nullptr);
    Messaging::Dispatch(Messages::OnScoreChanged, EntityFaction::Neutral, 1, nullptr);
    const MusicLayer& motif = *MusicController::Instance()->GetMusicLayer("Motif");
    EXPECT_EQ(motif.LastQueuedClipID(), "Sting_General_Enemy_Threshold_2");
    Pass(0.3);
    Messaging::Dispatch(Messages::OnScoreChanged, EntityFaction::Neutral, 1, nullptr);
    EXPECT_EQ(motif.LastQueuedClipID(), "Sting_General_Ally_Threshold_1");
}

TEST_F(GameSound, MusicGoesOnForAsLongAsTheResultsAreRead) {
    const auto match = SeedSeven();
    LoadOfflineMatchSound([this] { Pass(frame); });
    Play(*match, 9);
    for (Player* const winner : {static_cast<Player*>(nullptr), GameManager::Instance()->GetLocalPlayer()}) {
        Messaging::Dispatch(Messages::OnMatchEnded, winner);
        Pass(30);
        EXPECT_TRUE(MusicController::Instance()->GetMusicLayer("Base")->IsPlaying()) << (winner ? "won" : "tied");
    }
}

TEST_F(GameSound, TheSecondPlayerHearsEachUnitWhereItStands) {
    CastBattle battle({.playerIdx = 1});
    LoadOfflineMatchSound([this] { Pass(frame); });
    const auto expectHeardAt = [](const LockstepEntity& unit, const std::string& id) {
        const AudioObject& heard = *AudioObjectPool::InUse().back();
        EXPECT_EQ(heard.AudioID(), id);
        EXPECT_LT(engine::Length(heard.transform().Position() - unit.transform().Position()), 0.5f) << id;
    };
    UnitBase& victim = battle.Dummy(1, CastBattle::Ahead(1, -8));
    LockstepAttackable::Of(victim)->ApplyAttack(AttackInfo(nullptr, Fixed(10), HitFXStyle::Normal));
    expectHeardAt(victim, victim.ImpactAudioID());

    const GeneralUnit& general = CastBattle::OwnGeneral();
    const auto* const voice = engine::Content::Load("audio/units/" + general.UnitId() + "_audioController");
    engine::Instantiate(dynamic_cast<const engine::SceneObject&>(*voice));
    Messaging::Dispatch(Messages::OnPointOwnershipChange, GameManager::Instance()->GetLocalPlayer());
    expectHeardAt(general, general.PortalCapturedVO());
}

TEST_F(GameSound, AUnitHasOneVoiceAndASourceOneSound) {
    const auto match = SeedSeven();
    LoadOfflineMatchSound([this] { Pass(frame); });
    Play(*match, 9);
    LockstepEntity& unit = *GameManager::Instance()->GetLocalPlayer()->GetGeneralUnit();
    BattleSound& sound = BattleSound::Get();
    const auto newest = [] { return PooledAudioObject(AudioObjectPool::InUse().back().Get()); };

    sound.PlayVoiceLine(unit, "generalBrugnarr_VO_Emote_yes");
    const PooledAudioObject first = newest();
    EXPECT_GT(sound.PlayVoiceLine(unit, "generalBrugnarr_VO_Emote_no"), 0.5f);
    const PooledAudioObject second = newest();
    EXPECT_TRUE(first.Get()->IsFadingOut());
    sound.MuteSoundsOn(unit, 0.2f);
    EXPECT_TRUE(second.Get()->IsFadingOut());
    sound.UnmuteSoundsOn(unit, 0.2f);
    EXPECT_FALSE(second.Get()->IsFadingOut());
    sound.StopSoundsOn(unit);
    Pass(0.3);
    EXPECT_FALSE(first.Get() || second.Get());

    sound.SwitchSound(unit, "sMire_Loop", unit, 1);
    const PooledAudioObject loop = newest();
    sound.SwitchSound(unit, "sMire_Loop", unit, 1);
    EXPECT_EQ(newest().Get(), loop.Get());
    sound.FadeOutSoundsOn(unit, 1);
    sound.SwitchSound(unit, "sMire_Loop", unit, 1);  // as in its next life
    EXPECT_NE(newest().Get(), loop.Get());
}

TEST_F(GameSound, TheAnnouncerRisesAboveTheMusicAndTheSwitchesSilenceAll) {
    const auto match = SeedSeven();
    LoadSound();
    AudioDirector& director = *AudioDirector::Instance();
    director.SetSFXEnabled(false);
    Play(*match, 45);
    const double musicEnds = engine::AudioClock::Now();
    director.SetMusicEnabled(false);
    Play(*match, 10);

    director.SetSFXEnabled(true);
    director.PauseAllAudio();
    std::map<std::string, double> cues;
    for (const AudioItem& item : AllItems()) {
        if (!item.id.starts_with("Announcer_") && !item.id.starts_with("Countdown_")) continue;
        cues[item.id] = engine::AudioClock::Now();
        AudioController::Play(item.id);
        engine::Clock::SetTimeScale(0);
        Pass(2.5);
    }
    const engine::Samples mix = Mix();
    const double music = mix.Loudness(10, musicEnds);
    EXPECT_THAT(music, testing::AllOf(testing::Gt(-26), testing::Lt(-18)));
    EXPECT_LT(mix.Peak(musicEnds + 0.1, musicEnds + 10), -70);
    EXPECT_EQ(cues.size(), 14u);
    for (const auto& [id, time] : cues) EXPECT_GT(mix.Loudness(time, time + 0.3), music + 3) << id;
}

}  // namespace
