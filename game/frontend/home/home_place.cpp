#include "game/frontend/home/home_place.h"

#include <algorithm>
#include <map>
#include <utility>
#include <vector>

#include "engine/base/process_state.h"
#include "engine/canvas/canvas_update.h"
#include "engine/content/content.h"

namespace {

struct AddedToHome {
    std::map<std::string, std::vector<std::string>> templates;  // by place
};

}  // namespace

void HomePlace::Describe(engine::TypeBuilder<HomePlace>& type) {
    type.Class<engine::CanvasComponent>("HomePlace");
}

void HomePlace::Add(const std::string& place, const std::string& path) {
    engine::ProcessState<AddedToHome>().templates[place].push_back(path);
}

void HomePlace::OnCreated() {
    const auto& templates = engine::ProcessState<AddedToHome>().templates;
    const auto added = templates.find(sceneObject().Name());
    if (added == templates.end()) return;
    for (const std::string& path : added->second) {
        engine::Instantiate(dynamic_cast<engine::SceneObject&>(*engine::Content::Load(path)), &sceneObject());
    }
}

void HomePlace::KeepRoom(bool keeps) {
    if (std::exchange(m_keepsRoom, keeps) != keeps) engine::CanvasUpdate::MarkLayout(sceneObject());
}

bool HomePlace::IsEmpty() const {
    return !m_keepsRoom &&
           std::ranges::none_of(sceneObject().Children(), [](const engine::Ref<engine::SceneObject>& child) {
               if (!child || !child->IsActive()) return false;
               const auto* const place = child->GetComponent<HomePlace>();
               return !place || !place->IsEmpty();
           });
}
