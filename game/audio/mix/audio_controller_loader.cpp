/*
 * Load is a coroutine that fetches the asset, puts an instance below the group's object, reads in
 * the samples clip by clip and then points the categories at the game's own mixer groups. It
 * reaches Loaded before it tells anyone, or Failed with the asset let go again. Unload stops it
 * wherever it has got to and takes down what is there.
 */
#include "game/audio/mix/audio_controller_loader.h"

#include "game/audio/mix/audio_mixer_manager.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/services/module_log.h"

void AudioControllerGroup::Describe(engine::TypeBuilder<AudioControllerGroup>& type) {
    type.Class<engine::Component>("AudioControllerGroup");
    ENGINE_FIELDS(GroupID);
}

engine::Routine AudioControllerLoader::Load(Callback onLoaded) {
    const AudioControllerLoaderPtr self = shared_from_this();  // a callback may drop everyone else's
    CurrentState = State::Loading;
    // Has a handle of its own, because Unload stops this inner routine as well as the outer one in
    // LoadOperation.
    m_assetLoad = Group->StartRoutine(AudioControllerResource.LoadASync());
    co_await m_assetLoad;
    if (!Instantiate()) {
        QM::ModuleLog::Get("QM.AudioControllerAssistant")
            .Warning("The audio controller " + AudioControllerResource.AssetName() + " can't be loaded");
        AudioControllerResource.UnLoad();
        CurrentState = State::Failed;
        co_return;
    }
    co_await engine::NextFrame{};

    for (const engine::Ref<engine::AudioClip>& clip : m_audioController->Clips()) {
        // Clips marked for preloading are skipped. The others are read one after another, and any
        // state but Loading ends the wait.
        if (clip->preloadAudioData) continue;
        clip->LoadAudioData();
        while (clip->State() == engine::AudioClip::LoadState::Loading) co_await engine::NextFrame{};
    }
    UseTheGamesMixers();

    // Set before the callbacks run, so that they already see IsLoaded() as true.
    CurrentState = State::Loaded;
    Group->AudioControllerLoaders.push_back(self);
    if (onLoaded) onLoaded(self);
    OnLoaded.Raise();
}

// Below its group from the start: a scene that is loaded meanwhile would take it along.
bool AudioControllerLoader::Instantiate() {
    engine::Object* const asset = AudioControllerResource.Asset();
    const auto* const object = dynamic_cast<engine::SceneObject*>(asset);
    // The asset may be a scene object that carries the controller, or the controller itself. A
    // null asset fails both casts, and the result is false.
    const auto* const original =
        object ? object->GetComponent<AudioController>() : dynamic_cast<AudioController*>(asset);
    if (original) m_audioController = engine::Instantiate(*original, &Group->sceneObject());
    return original != nullptr;
}

// A controller from a bundle may bring copies of the mixers, which nobody turns up or down.
void AudioControllerLoader::UseTheGamesMixers() {
    for (AudioCategory& category : m_audioController->Categories()) {
        if (!category.group.mixer) continue;
        const auto manager = AudioMixerManager::Instance();
        engine::AudioMixer* const mixer = manager ? manager->GetAudioMixer(category.group.mixer->Name()) : nullptr;
        if (!mixer) continue;
        if (const auto group = mixer->FindGroup(category.group.Name())) category.group = *group;
    }
}

void AudioControllerLoader::Unload() {
    // The routines go first, so that neither goes on with an instance that is gone. The clips are
    // reached through the controller and so are dropped before its object.
    engine::Routines::Stop(LoadOperation);
    engine::Routines::Stop(m_assetLoad);
    if (m_audioController) {
        m_audioController->UnloadAllAudioClips();
        engine::DestroyNow(&m_audioController->sceneObject());
    }
    AudioControllerResource.UnLoad();
    CurrentState = State::Unloaded;
}
