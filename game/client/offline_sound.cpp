#include "game/client/offline_sound.h"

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
    AudioDirector* const director = AudioDirector::Instance();
    if (!director) return;
    Messaging::Dispatch(Messages::OnBootStart);
    while (!director->AreMusicLayersSetUp()) runFrame();

    Messaging::Dispatch(Messages::OnArenaLoadingStart);
    while (!director->IsLoadingMusicLoaded()) runFrame();

    const std::string arena = "arena_" + GameManager::Instance()->GetArenaEnvironmentGroupId();
    director->LoadGameplayAudio(arena, "Arena");
    director->LoadGameplayMusicStore(arena);
    const std::vector<AudioControllerLoaderPtr> loaders = LoadSoundsOfUnits(*director);
    const auto loads = [](const auto& loader) { return loader->CurrentState == AudioControllerLoader::State::Loading; };
    while (!director->IsGameplayAudioReady() || std::ranges::any_of(loaders, loads)) runFrame();
    Messaging::Dispatch(Messages::OnArenaLoadingComplete);
}
