/*
 * Takes the sound through the steps of a boot and an arena loading, in that order, for a match
 * that has neither. Each step sends a message or asks the director to load, then runs frames until
 * the director reports the result. A quit during any wait ends the whole sequence.
 */
#include "game/client/offline_sound.h"
#include "engine/time/loop.h"

#include "game/audio/music/music_controller.h"
#include "game/audio/reactions/audio_director.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_phases.h"
#include "game/match/surroundings/match_units.h"

void LoadOfflineMatchSound(const std::function<void()>& runFrame) {
    const engine::Ref<AudioDirector> director = AudioDirector::Instance();
    if (!director) return;
    // False when the player has quit meanwhile: no singleton answers any more.
    const auto await = [&](const auto& isOver) {
        while (!engine::Loop::QuitRequested() && !isOver()) runFrame();
        // Asked again because the loop also ends on a quit; the caller then returns without
        // touching the director.
        return !engine::Loop::QuitRequested();
    };
    Messaging::Dispatch(Messages::OnBootStart);
    if (!await([&] { return director->AreMusicLayersSetUp(); })) return;

    Messaging::Dispatch(Messages::OnArenaLoadingStart);
    if (!await([&] { return director->IsLoadingMusicLoaded(); })) return;

    const std::string arena = ArenaNames::OfMatch().audio;
    director->LoadGameplayAudio(arena, "Arena");
    director->LoadGameplayMusicStore(arena);
    // The unit loader brings the sounds of the units, and the generals' entrances.
    MatchUnits* const units = GameManager::Instance()->GetUnitLoader();
    // No loader and a failed loading both count as done, or the wait would last until the player
    // quits.
    const auto areUnitsDone = [&] { return !units || units->AreUnitsLoaded() || !units->LoadingFailure().empty(); };
    if (!await([&] { return areUnitsDone() && director->IsGameplayAudioReady(); })) return;
    Messaging::Dispatch(Messages::OnArenaLoadingComplete);
}
