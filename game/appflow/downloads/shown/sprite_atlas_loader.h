#pragma once

#include <functional>
#include <string>

#include "engine/canvas/late_atlases.h"
#include "game/core/services/singleton.h"

// Brings the atlases that texts name and that lie in bundles. Those bundles stay loaded.
class SpriteAtlasLoaderManager : public QM::Singleton<SpriteAtlasLoaderManager> {
public:
    static void Describe(engine::TypeBuilder<SpriteAtlasLoaderManager>& type);

    void Setup();

    void OnCreated() override { OnAwake(this); }
    void OnEnabled() override { Setup(); }
    void OnDisabled() override { engine::LateAtlases::SetProvider({}); }

private:
    static engine::Routine Load(std::string tag, engine::LateAtlases::Answer answer);
};
