/*
 * Loads a music store and then the audio of its music, in routines that Unload can stop. The store
 * is handed to OnMusicStoreAssetLoaded before its audio is loaded, while the callback given to
 * Load comes after it.
 */
#include "game/audio/music/music_store.h"

#include "game/core/services/module_log.h"

void MusicStore::Describe(engine::TypeBuilder<MusicStore>& type) {
    type.Class<engine::Asset>("MusicStore");
    ENGINE_FIELDS(MusicData, MusicSequences);
}

engine::Routine MusicStore::LoadData() {
    using State = ::MusicData::LoadingState;
    for (const engine::Ref<::MusicData>& item : MusicData) {
        if (!item) continue;
        // Music that is loading or loaded already is not started again, which would rewind its
        // clips. The polling below is also what moves it on from Loading.
        if (item->CurrentLoadingState() == State::Unloaded) item->LoadAudioData();
        while (item->CurrentLoadingState() == State::Loading) co_await engine::NextFrame{};
    }
}

void MusicStore::UnloadData() {
    for (const auto& item : MusicData) {
        if (item) item->UnloadAudioData();
    }
}

engine::Routine MusicStoreLoader::Load(Callback onLoadedCallback) {
    const MusicStoreLoaderPtr self = shared_from_this();  // the callback may drop everyone else's
    CurrentState = State::Loading;
    m_step = engine::Routines::Start(MusicStoreResource.LoadASync());
    co_await m_step;
    MusicStore = dynamic_cast<::MusicStore*>(MusicStoreResource.Asset());
    // An asset of another type ends here as well, since the cast answers null. The callback isn't
    // called then.
    if (!MusicStore) {
        QM::ModuleLog::Get("QM.AudioDirector").Warning("The music store " + Name() + " can't be loaded");
        MusicStoreResource.UnLoad();
        CurrentState = State::Failed;
        co_return;
    }
    if (OnMusicStoreAssetLoaded) OnMusicStoreAssetLoaded(*MusicStore);
    m_step = engine::Routines::Start(MusicStore->LoadData());
    co_await m_step;
    CurrentState = State::Loaded;
    if (onLoadedCallback) onLoadedCallback(self);
}

void MusicStoreLoader::Unload() {
    // Stopped before the data goes, or LoadData could go on to load clips after they were
    // unloaded.
    engine::Routines::Stop(m_step);
    engine::Routines::Stop(LoadOperation);
    if (MusicStore) MusicStore->UnloadData();
    MusicStoreResource.UnLoad();
    CurrentState = State::Unloaded;
}
