/*
 * Keeps a list of all point lights and passes the first four to the shaders as global vectors.
 * AddLight and RemoveLight work on the order of that list through the one instance, the first that
 * was created; OnUpdate then copies the front of the list into the slots and writes them. Since
 * the list holds pointers, a light that moves or changes colour is followed without being added
 * again.
 */
#include "game/camera/looks/light_manager.h"

#include <algorithm>

#include "engine/shown/materials/shader_values.h"

namespace QM {
namespace {

constexpr std::string_view c_pointLightsKeyword = "QM_VERTEXLIT";

}  // namespace

void PointLightData::Describe(engine::TypeBuilder<PointLightData>& type) {
    type.Record("QM.PointLightData");
    ENGINE_FIELDS(vPos, color, fIntensity, fAtten);
}

void LightManager::Describe(engine::TypeBuilder<LightManager>& type) {
    type.Class<engine::Component>("QM.LightManager");
    type.UpdatePriority(100);  // after the lights
}

void LightManager::OnCreated() {
    if (!s_Instance) s_Instance = this;
}

void LightManager::OnDestroyed() {
    if (s_Instance != this) return;
    needsRefresh = false;  // there is no next frame in which to switch the keyword off
    // Must run while s_Instance is still this one, as OnUpdate would otherwise return before it
    // switches the keyword off.
    ResetLights();
    s_Instance = nullptr;
}

// A new light goes to the front and pushes the fourth out of the slots. Adding a known light that
// is outside them swaps it in, each time at the next slot in turn: from place 6 with turn 3 it
// trades places with number 3, and turn goes back to 0. One that already shines stays where it is.
void LightManager::AddLight(PointLightData& light) {
    if (!s_Instance) return;
    std::vector<PointLightData*>& lights = s_Instance->m_AllLights;
    const auto found = std::ranges::find(lights, &light);
    if (found == lights.end()) {
        lights.insert(lights.begin(), &light);
    } else if (found - lights.begin() >= c_slots) {
        int& turn = s_Instance->lastReplacedIdx;
        std::iter_swap(found, lights.begin() + turn);
        turn = (turn + 1) % c_slots;
    }
}

void LightManager::RemoveLight(PointLightData& light) {
    if (!s_Instance) return;
    std::vector<PointLightData*>& lights = s_Instance->m_AllLights;
    const auto found = std::ranges::find(lights, &light);
    if (found == lights.end()) return;
    if (const auto place = found - lights.begin(); place < c_slots) {
        s_Instance->m_aActiveLights[static_cast<std::size_t>(place)] = c_unusedLight;
        // After the last light has gone, this gives one more write with empty slots; the update
        // after that switches the keyword off.
        s_Instance->needsRefresh = true;
    }
    lights.erase(found);
}

void LightManager::ResetLights() {
    m_AllLights.clear();
    m_aActiveLights.fill(c_unusedLight);
    OnUpdate();
}

void LightManager::OnUpdate() {
    if (s_Instance != this) return;  // a second one would switch the first one's lights off
    m_numActiveLights = std::min(c_slots, static_cast<int>(m_AllLights.size()));
    const bool writes = m_numActiveLights > 0 || needsRefresh;
    engine::SetGlobalKeyword(c_pointLightsKeyword, writes);
    if (!writes) return;
    m_aActiveLights.fill(c_unusedLight);
    for (std::size_t slot = 0; slot < static_cast<std::size_t>(m_numActiveLights); ++slot) {
        PointLightData& light = *m_AllLights[slot];
        light.vCol = engine::Vec3{light.color.r, light.color.g, light.color.b} * light.fIntensity;
        m_aActiveLights[slot] = light;
    }
    WriteVectors();
    needsRefresh = false;
}

void LightManager::WriteVectors() const {
    static constexpr engine::NameHash c_colors[] = {"_VtxLightCol0", "_VtxLightCol1", "_VtxLightCol2", "_VtxLightCol3"};
    engine::ShaderValues& values = engine::GlobalShaderValues();
    const auto& lights = m_aActiveLights;
    // Each vector holds one quantity of all four lights, one light to a component. More slots
    // would need a different packing here and more names above.
    const auto writeOfAll = [&](engine::NameHash name, auto of) {
        values.SetVector(name, {of(lights[0]), of(lights[1]), of(lights[2]), of(lights[3])});
    };
    writeOfAll("_VtxLightPosX", [](const PointLightData& light) { return light.vPos.x; });
    writeOfAll("_VtxLightPosY", [](const PointLightData& light) { return light.vPos.y; });
    writeOfAll("_VtxLightPosZ", [](const PointLightData& light) { return light.vPos.z; });
    // A range of 4 gives 4 / 16 = 0.25; the lower limit keeps a range of 0 from dividing by zero.
    writeOfAll("_VtxLightAttenSq",
               [](const PointLightData& light) { return 4 / std::max(light.fAtten * light.fAtten, 1e-6f); });
    for (std::size_t slot = 0; slot < lights.size(); ++slot) {
        const engine::Vec3 color = lights[slot].vCol;
        values.SetVector(c_colors[slot], {color.x, color.y, color.z, 0});
    }
}

engine::Color LightManager::GetVeryRoughAmbientBoost() {
    constexpr float c_near = 7.5f, c_far = 30;
    engine::Vec3 boost;
    if (!s_Instance) return {0, 0, 0, 1};
    for (const PointLightData& light : s_Instance->m_aActiveLights) {
        // Only far-reaching lights count: nothing up to a range of 7.5, a quarter of the colour at
        // 18.75, and half of it from 30 on.
        boost += light.vCol * (std::clamp((light.fAtten - c_near) / (c_far - c_near), 0.0f, 1.0f) * 0.5f);
    }
    return {boost.x, boost.y, boost.z, 1};
}

}  // namespace QM
