#pragma once

#include <map>
#include <string>
#include <string_view>

#include "game/audio/mix/audio_controller_loader.h"
#include "game/core/services/singleton.h"

// Loads audio controllers while a screen, a match or a unit needs them: one loader for each asset, in named groups.
class AudioControllerAssistant : public QM::Singleton<AudioControllerAssistant> {
public:
    using Callback = AudioControllerLoader::Callback;

    static void Describe(engine::TypeBuilder<AudioControllerAssistant>& type);

    // None for a resource that isn't set, or a name that isn't listed. A controller that is known already keeps its
    // loader and group, and the callback is dropped: ask that loader's IsLoaded, or add to its OnLoaded.
    AudioControllerLoaderPtr LoadAudioController(const QM::AssetResource& audioController, const std::string& groupID,
                                                 Callback onLoadedCallback = {});
    AudioControllerLoaderPtr LoadBundledAudioController(const std::string& audioControllerPrefix,
                                                        const std::string& groupID, Callback onLoadedCallback = {});

    void UnloadAudioController(std::string_view loaderID);  // the asset's name
    void UnloadBundledAudioController(const std::string& prefix);
    void UnloadAudioController(AudioControllerLoaderPtr& loader);  // clears it, unless it is unloaded or has failed
    void Flush(std::string_view groupID);
    void FlushAllGroups();

    // Whatever follows "_audioController" in the name is dropped.
    AudioControllerLoaderPtr GetAudioControllerFromName(std::string_view audioControllerName) const;
    AudioControllerLoaderPtr GetAudioControllerFromAudioItem(std::string_view audioID) const;
    std::vector<std::string> KnownControllers() const;  // loading or loaded, by name

    void OnCreated() override { OnAwake(this); }

private:
    AudioControllerGroup& GroupOf(const std::string& groupID);
    AudioControllerLoaderPtr Known(std::string_view name) const;

    std::map<std::string, engine::Ref<AudioControllerGroup>, std::less<>> m_groupDict;
    std::map<std::string, AudioControllerLoaderPtr, std::less<>> m_loaderDict;  // one that failed counts as absent
};
