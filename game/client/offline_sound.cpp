#include "game/client/offline_sound.h"
#include "engine/time/loop.h"

#include <algorithm>

#include "game/audio/mix/audio_controller_assistant.h"
#include "game/audio/music/music_controller.h"
#include "game/audio/reactions/audio_director.h"
#include "game/match/flow/game_manager.h"
#include "game/match/players/player.h"
#include "game/match/surroundings/unit_loader.h"
#include "game/units/stats/unit_container.h"

namespace {

std::vector<AudioControllerLoaderPtr> LoadSoundsOfUnits(AudioDirector& director) {
    const GameManager& match = *GameManager::Instance();
    const UnitLoader* const units = match.GetUnitLoader();
    if (!units) return {};

    std::vector<std::string> generals;
    for (const Player* player : match.GetPlayers()) {
        const DeckData* const deck = units->GetDeckData(player->PeerId());
        if (deck) generals.insert(player->IsLocalPlayer() ? generals.begin() : generals.end(), deck->GeneralUnitId());
    }
    std::vector<AudioControllerLoaderPtr> loaders = director.LoadGeneralEntranceVO(generals, "EntranceVO");
    for (const UnitContainer* unit : units->PreparedUnits()) {
        auto loader = AudioControllerAssistant::Instance()->LoadAudioController(unit->m_audioController, "Units");
        if (loader) loaders.push_back(std::move(loader));
    }
    return loaders;
}

}  // namespace

void LoadOfflineMatchSound(const std::function<void()>& runFrame) {
    const engine::Ref<AudioDirector> director = AudioDirector::Instance();
    if (!director) return;
    // False when the player has quit meanwhile: no singleton answers any more.
    const auto await = [&](const auto& isOver) {
        while (!engine::Loop::QuitRequested() && !isOver()) runFrame();
        return !engine::Loop::QuitRequested();
    };
    Messaging::Dispatch(Messages::OnBootStart);
    if (!await([&] { return director->AreMusicLayersSetUp(); })) return;

    Messaging::Dispatch(Messages::OnArenaLoadingStart);
    if (!await([&] { return director->IsLoadingMusicLoaded(); })) return;

    const std::string arena = "arena_" + GameManager::Instance()->GetArenaEnvironmentGroupId();
    director->LoadGameplayAudio(arena, "Arena");
    director->LoadGameplayMusicStore(arena);
    const std::vector<AudioControllerLoaderPtr> loaders = LoadSoundsOfUnits(*director);
    const auto loads = [](const auto& loader) { return loader->CurrentState == AudioControllerLoader::State::Loading; };
    if (!await([&] { return director->IsGameplayAudioReady() && std::ranges::none_of(loaders, loads); })) return;
    Messaging::Dispatch(Messages::OnArenaLoadingComplete);
}
