/*
 * Tells the engine which fields a kind of bullet has and under which name its one way of being
 * drawn is known.
 */
#include "game/units/projectiles/bullet_def.h"

const engine::EnumTable& EnumTableOf(BulletDefRenderType) {
    static constexpr engine::EnumMember members[] = {{"Mesh", 0}};
    static constexpr engine::EnumTable table{"BulletDefRenderType", members};
    return table;
}

void BulletDef::Describe(engine::TypeBuilder<BulletDef>& type) {
    type.Class<engine::Asset>("BulletDef");
    ENGINE_FIELDS(Speed, Length, Width, RenderType, RenderMesh, RenderMtl, Sound, TrackTarget);
}
