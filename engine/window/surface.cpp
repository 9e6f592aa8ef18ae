#include "engine/window/surface.h"

#include <algorithm>
#include <set>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"

namespace engine {
namespace {

constexpr int c_seeThroughQueue = 3000;

// What is wrong with a name is told once, not in every frame.
const ShaderSource* ShaderNamed(const std::string& name) {
    struct Refused {
        std::set<std::string> names;
    };
    std::set<std::string>& refused = ProcessState<Refused>().names;
    if (name.empty() || refused.contains(name)) return nullptr;
    const ShaderSource* shader = nullptr;
    Guarded(nullptr, "drawing", [&] {
        shader = ShaderSource::Find(name);
        if (!shader) throw Error("there is no shader \"" + name + "\"");
    });
    if (!shader) refused.insert(name);
    return shader;
}

}  // namespace

const ShaderSource& ShaderOf(const Material* material, bool graphic) {
    const ShaderSource* const shader = material ? ShaderNamed(material->Shader()) : nullptr;
    return shader ? *shader : *ShaderSource::Find(graphic ? "Canvas" : "Lit");
}

bool IsSeeThrough(const ShaderSource& shader, const Material* material, const ShaderValues* values) {
    if (shader.blend != ShaderSource::Blend::None) return true;
    if (material && material->RenderQueue() >= c_seeThroughQueue) return true;
    return MainColorOf(material, values).a < 1;
}

const ShaderValue* ValueOf(NameHash name, const Material* material, const ShaderValues* values) {
    if (const ShaderValue* const own = values ? values->Find(name) : nullptr) return own;
    if (const ShaderValue* const shared = material ? material->Find(name) : nullptr) return shared;
    return GlobalShaderValues().Find(name);
}

Color MainColorOf(const Material* material, const ShaderValues* values) {
    static constexpr NameHash c_color = "_Color", c_alpha = "_Alpha";
    const ShaderValue* const set = ValueOf(c_color, material, values);
    Color color = set ? Color{set->number.x, set->number.y, set->number.z, set->number.w} : Color{};
    // Who fades a model in the interface writes both.
    if (const ShaderValue* const alpha = ValueOf(c_alpha, material, values))
        color.a = std::min(color.a, alpha->number.x);
    return color;
}

}  // namespace engine
