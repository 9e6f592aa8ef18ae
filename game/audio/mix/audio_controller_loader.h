#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/types/event.h"
#include "game/core/services/asset_resource.h"

class AudioController;
class AudioControllerLoader;
using AudioControllerLoaderPtr = std::shared_ptr<AudioControllerLoader>;

// Controllers that are dropped together. They lie below its object.
class AudioControllerGroup : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<AudioControllerGroup>& type);

    std::string GroupID;
    std::vector<AudioControllerLoaderPtr> AudioControllerLoaders;  // in the order in which they finished
};

// Brings one audio controller into the game over several frames: its asset, one instance, the samples of its clips.
class AudioControllerLoader : public std::enable_shared_from_this<AudioControllerLoader> {
public:
    enum class State { Unloaded, Loading, Loaded, Failed };
    using Callback = std::function<void(const AudioControllerLoaderPtr&)>;

    AudioControllerLoader(QM::AssetResource resource, AudioControllerGroup& group)
        : AudioControllerResource(std::move(resource)), Group(group) {}

    bool IsLoaded() const { return CurrentState == State::Loaded; }
    AudioController* Controller() const { return m_audioController.Get(); }

    engine::Routine Load(Callback onLoaded);  // no callback when it fails
    void Unload();

    QM::AssetResource AudioControllerResource;
    engine::Ref<AudioControllerGroup> Group;
    State CurrentState = State::Unloaded;
    engine::RoutineHandle LoadOperation;
    engine::Event<> OnLoaded;

private:
    bool Instantiate();
    void UseTheGamesMixers();

    engine::RoutineHandle m_assetLoad;
    engine::Ref<AudioController> m_audioController;
};
