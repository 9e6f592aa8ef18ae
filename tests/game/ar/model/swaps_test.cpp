#include "game/ar/model/looks/ar_mode_swaps.h"

#include <gtest/gtest.h>

#include "game/ar/model/ar_model_types.h"
#include "tests/game/camera/camera_content.h"

namespace {

class Swaps : public CameraContentTest {
protected:
    Swaps() { RegisterARModelTypes(); }
};

TEST_F(Swaps, ARendererGetsTheOtherMaterialAtItsPlaceAlone) {
    for (const char* name : {"floor", "wall", "glass"}) Write(name, R"({"asset": "Material", "shader": "Lit"})");
    for (const int index : {1, 5, -1}) {
        auto& swap = Make<ARModeEnvironmentMaterialSwitch>(R"({"components": [
            {"class": "MeshRenderer", "materials": ["floor", "wall"]},
            {"class": "ARModeEnvironmentMaterialSwitch", "m_defaultMaterial": "wall", "m_arMaterial": "glass", "m_meshRenderer": "./",
             "m_materialIndex": )" + std::to_string(index) +
                                                           "}]}");
        const auto second = [&] { return swap.GetComponent<engine::MeshRenderer>()->SharedMaterials().at(1)->Name(); };
        swap.SwitchToArMaterial();
        EXPECT_EQ(second(), index == 1 ? "glass" : "wall");
        swap.SwitchToDefaultMaterial();
        EXPECT_EQ(second(), "wall");
    }
}

TEST_F(Swaps, ProbesAreKeptAndComeBackIntoForce) {
    auto& swap = Make<ARModeLightProbeSwapper>(R"({"components": [{"class": "ARModeLightProbeSwapper"}]})");
    const auto& ofTheArena = engine::SceneObject::New("Arena").AddComponent<engine::LightProbes>();
    swap.OnSceneEnabled();
    engine::SceneObject::New("Room").AddComponent<engine::LightProbes>();
    swap.OnSceneEnabled();
    EXPECT_EQ(engine::LightProbes::InForce(), &ofTheArena);
}

}  // namespace
