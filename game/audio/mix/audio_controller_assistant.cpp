/*
 * Keeps loaders by asset name and groups by ID, and hands out shared pointers to the loaders. A
 * load finds or makes the group, returns a loader that is already at work or done, and otherwise
 * starts a new one as a routine. Unloading takes the loader out of the map, and flushing does this
 * for a whole group before destroying the group's object. Lookups by name go through Known, so
 * they share one idea of which loaders count.
 */
#include "game/audio/mix/audio_controller_assistant.h"

#include "game/audio/mix/audio_asset_names.h"
#include "game/audio/playback/audio_controller.h"

void AudioControllerAssistant::Describe(engine::TypeBuilder<AudioControllerAssistant>& type) {
    type.Class<QM::Singleton<AudioControllerAssistant>>("AudioControllerAssistant");
}

AudioControllerGroup& AudioControllerAssistant::GroupOf(const std::string& groupID) {
    // The lookup adds an empty entry for a new ID, and the reference lets it be filled in place.
    engine::Ref<AudioControllerGroup>& group = m_groupDict[groupID];
    if (!group) {
        group = engine::SceneObject::New(groupID, &sceneObject()).AddComponent<AudioControllerGroup>();
        group->GroupID = groupID;
    }
    return *group;
}

AudioControllerLoaderPtr AudioControllerAssistant::Known(std::string_view name) const {
    const auto found = m_loaderDict.find(name);
    if (found == m_loaderDict.end()) return nullptr;
    // A loader in another state may stay in the map but isn't handed out, which lets
    // LoadAudioController try the same asset again.
    const bool alive =
        found->second->IsLoaded() || found->second->CurrentState == AudioControllerLoader::State::Loading;
    return alive ? found->second : nullptr;
}

AudioControllerLoaderPtr AudioControllerAssistant::LoadAudioController(const QM::AssetResource& audioController,
                                                                       const std::string& groupID,
                                                                       Callback onLoadedCallback) {
    if (!audioController.IsSet()) return nullptr;
    AudioControllerGroup& group = GroupOf(groupID);
    if (AudioControllerLoaderPtr known = Known(audioController.AssetName())) return known;

    auto loader = std::make_shared<AudioControllerLoader>(audioController, group);
    // Entered before the routine starts, so a second request during loading finds this loader. It
    // also replaces an entry that Known passed over.
    m_loaderDict[audioController.AssetName()] = loader;
    loader->LoadOperation = StartRoutine(loader->Load(std::move(onLoadedCallback)));
    return loader;
}

AudioControllerLoaderPtr AudioControllerAssistant::LoadBundledAudioController(const std::string& audioControllerPrefix,
                                                                              const std::string& groupID,
                                                                              Callback onLoadedCallback) {
    const auto listed = QM::BundleDelivery::Get().FindBundledAudioController(audioControllerPrefix);
    return listed ? LoadAudioController(*listed, groupID, std::move(onLoadedCallback)) : nullptr;
}

void AudioControllerAssistant::UnloadAudioController(std::string_view loaderID) {
    // A local copy, because the overload called next clears the pointer it is given.
    AudioControllerLoaderPtr loader = Known(loaderID);
    UnloadAudioController(loader);
}

void AudioControllerAssistant::UnloadBundledAudioController(const std::string& prefix) {
    // "Battle" becomes "Battle_audioController", the form of name under which loaders are kept.
    UnloadAudioController(prefix + std::string(c_audioControllerSuffix));
}

void AudioControllerAssistant::UnloadAudioController(AudioControllerLoaderPtr& loader) {
    if (!loader || !(loader->IsLoaded() || loader->CurrentState == AudioControllerLoader::State::Loading)) return;
    // The caller's pointer is cleared first, while this copy keeps the loader alive through Unload
    // and the search of the map.
    const AudioControllerLoaderPtr leaving = std::exchange(loader, nullptr);
    leaving->Unload();
    // Compared by loader and not by name, so an old pointer can't remove a newer loader of the
    // same asset.
    std::erase_if(m_loaderDict, [&](const auto& entry) { return entry.second == leaving; });
}

void AudioControllerAssistant::Flush(std::string_view groupID) {
    const auto found = m_groupDict.find(groupID);
    if (found == m_groupDict.end()) return;
    // Copied before the entry is erased. FlushAllGroups passes a view of the entry's own key, so
    // groupID must not be read after the erase.
    const engine::Ref<AudioControllerGroup> group = found->second;
    m_groupDict.erase(found);

    // All loaders are gathered before any is unloaded, because unloading erases from m_loaderDict
    // and would break a loop over it. The copy also keeps this loop apart from changes to the
    // group's own list.
    std::vector<AudioControllerLoaderPtr> loaders = group->AudioControllerLoaders;
    for (const auto& [name, loader] : m_loaderDict) {
        // Adds the group's loaders that haven't finished, so that a flush also ends loads still
        // under way.
        if (loader->Group == group && !loader->IsLoaded()) loaders.push_back(loader);
    }
    for (AudioControllerLoaderPtr& loader : loaders) UnloadAudioController(loader);
    // Last, since the loaders refer to this group while they unload.
    engine::Destroy(&group->sceneObject());
}

void AudioControllerAssistant::FlushAllGroups() {
    while (!m_groupDict.empty()) Flush(m_groupDict.begin()->first);
}

AudioControllerLoaderPtr AudioControllerAssistant::GetAudioControllerFromName(
    std::string_view audioControllerName) const {
    const std::size_t suffix = audioControllerName.find(c_audioControllerSuffix);
    if (suffix == std::string_view::npos) return nullptr;
    // "Battle_audioController(Clone)" is looked up as "Battle_audioController"; a name without the
    // suffix has already given null.
    return Known(audioControllerName.substr(0, suffix + c_audioControllerSuffix.size()));
}

AudioControllerLoaderPtr AudioControllerAssistant::GetAudioControllerFromAudioItem(std::string_view audioID) const {
    // Goes from the sound to the controller that holds it, and from that controller's name to the
    // loader. An unknown sound gives null, and so does a controller that wasn't loaded through
    // here.
    const auto sound = AudioController::Find(audioID);
    return sound ? GetAudioControllerFromName(sound->controller->Name()) : nullptr;
}

std::vector<std::string> AudioControllerAssistant::KnownControllers() const {
    std::vector<std::string> names;
    for (const auto& [name, loader] : m_loaderDict) {
        // Leaves out entries whose loader is neither loading nor loaded. The map's order makes the
        // list alphabetical.
        if (Known(name)) names.push_back(name);
    }
    return names;
}
