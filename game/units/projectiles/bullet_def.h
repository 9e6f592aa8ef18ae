#pragma once

#include <string>

#include "engine/content/content.h"
#include "engine/fixed/fixed.h"
#include "engine/shown/materials/material.h"
#include "engine/shown/models/mesh.h"

enum class BulletDefRenderType { Mesh };
const engine::EnumTable& EnumTableOf(BulletDefRenderType);

// One kind of bullet.
class BulletDef : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<BulletDef>& type);

    Fixed Speed = Fixed::CreateFromInt(3);
    float Length = 2;  // drawn, at most
    float Width = 1;
    BulletDefRenderType RenderType = BulletDefRenderType::Mesh;
    engine::Ref<engine::Mesh> RenderMesh;
    engine::Ref<engine::Material> RenderMtl;
    std::string Sound;
    bool TrackTarget = true;  // steers after its target, and can hit nobody else
};
