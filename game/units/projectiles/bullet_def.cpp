#include "game/units/projectiles/bullet_def.h"

const engine::EnumTable& EnumTableOf(BulletDefRenderType) {
    static constexpr engine::EnumMember members[] = {{"Mesh", 0}};
    static constexpr engine::EnumTable table{"BulletDefRenderType", members};
    return table;
}

void BulletDef::Describe(engine::TypeBuilder<BulletDef>& type) {
    type.Class<engine::Asset>("BulletDef");
    type.Field("Speed", &BulletDef::Speed);
    type.Field("Length", &BulletDef::Length);
    type.Field("Width", &BulletDef::Width);
    type.Field("RenderType", &BulletDef::RenderType);
    type.Field("RenderMesh", &BulletDef::RenderMesh);
    type.Field("RenderMtl", &BulletDef::RenderMtl);
    type.Field("Sound", &BulletDef::Sound);
    type.Field("TrackTarget", &BulletDef::TrackTarget);
}
