#include "engine/canvas/late_atlases.h"

#include <map>

#include "engine/base/process_state.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"

namespace engine {
namespace {

struct AskedAtlases {
    LateAtlases::Provider provider;
    std::map<std::string, Ref<SpriteAtlas>> atlases;
};

}  // namespace

void LateAtlases::SetProvider(Provider provider) {
    ProcessState<AskedAtlases>().provider = std::move(provider);
}

const SpriteAtlas* LateAtlases::Find(const std::string& name) {
    AskedAtlases& asked = ProcessState<AskedAtlases>();
    if (const auto known = asked.atlases.find(name); known != asked.atlases.end()) return known->second.Get();
    if (!asked.provider) return nullptr;
    asked.atlases[name];
    asked.provider(name, [name](SpriteAtlas* atlas) {
        ProcessState<AskedAtlases>().atlases[name] = atlas;
        if (!atlas) return;
        // Not now: the answer may come while a label is being built.
        Loop::Deliver([] {
            for (TextLabel* label : Scenes::FindAll<TextLabel>()) label->MarkAll();
        });
    });
    return nullptr;
}

}  // namespace engine
