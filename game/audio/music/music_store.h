#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/audio/music/music_data.h"
#include "game/core/services/asset_resource.h"

// Music and sequences that are loaded and unloaded together.
class MusicStore : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<MusicStore>& type);

    engine::Routine LoadData();  // one item after the other
    void UnloadData();

    std::vector<engine::Ref<::MusicData>> MusicData;
    std::vector<engine::Ref<MusicSequence>> MusicSequences;
};

class MusicStoreLoader;
using MusicStoreLoaderPtr = std::shared_ptr<MusicStoreLoader>;

// Brings one store into the game over several frames.
class MusicStoreLoader : public std::enable_shared_from_this<MusicStoreLoader> {
public:
    enum class State { Unloaded, Loading, Loaded, Failed };
    using Callback = std::function<void(const MusicStoreLoaderPtr&)>;

    explicit MusicStoreLoader(QM::AssetResource resource) : MusicStoreResource(std::move(resource)) {}

    std::string Name() const { return MusicStoreResource.IsSet() ? MusicStoreResource.AssetName() : ""; }
    bool IsLoaded() const { return CurrentState == State::Loaded; }

    engine::Routine Load(Callback onLoadedCallback);  // no callback when it fails
    void Unload();                                    // stops the load, too

    QM::AssetResource MusicStoreResource;
    State CurrentState = State::Unloaded;
    engine::RoutineHandle LoadOperation;
    engine::Ref<::MusicStore> MusicStore;
    std::function<void(::MusicStore&)> OnMusicStoreAssetLoaded;  // before its samples are

private:
    engine::RoutineHandle m_step;  // what the load waits for
};
