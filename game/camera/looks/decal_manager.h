#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/shown/materials/material.h"
#include "game/core/services/singleton.h"

namespace QM {

class DecalPlane;

struct DecalType {
    static void Describe(engine::TypeBuilder<DecalType>& type);

    std::string Name;
    engine::Ref<engine::Material> Mtl;
    float U0 = 0, U1 = 1, V0 = 0, V1 = 1;  // its part of the material's texture
    float Width = 1, Height = 1;
    float SizeVariance = 0;
    float Lifetime = 5;  // seconds, give or take a quarter
    bool FadeIn = false;
    bool ProbeLit = false;
};

// Knows the kinds of marks on the ground, and finds the plane that takes one.
class DecalManager : public Singleton<DecalManager> {
public:
    static void Describe(engine::TypeBuilder<DecalManager>& type);

    void Init(DecalPlane* defaultDecalPlane);
    // On the plane that lies within half the range of that place, if there is one.
    void SpawnDecal(std::string_view typeName, engine::Vec3 pos, engine::Vec3 normal, float maxRange);
    void SpawnDecal(std::string_view typeName, engine::Vec3 pos, engine::Vec3 normal, DecalPlane& plane);

    std::vector<DecalType> DecalTypes;
    int DecalLayerMask = -1;

private:
    engine::Ref<DecalPlane> m_defaultDecalPlane;
};

}  // namespace QM
