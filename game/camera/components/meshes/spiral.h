#pragma once

#include "engine/objects/transform.h"
#include "engine/shown/models/mesh.h"
#include "engine/shown/motion/curve.h"

// A ribbon that winds around a line along z. Its curves run from 0 to 1 over its length.
class SpiralStrip : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SpiralStrip>& type);

    float m_length = 10;
    float m_subdivsPerMetre = 10;
    int m_numCrossedPlanes = 1;
    float m_u0 = 0;
    float m_u1 = 1;
    bool m_twistedMesh = false;  // its cross-section turns with it
    engine::Curve m_twist;       // whole turns
    engine::Curve m_width = engine::Curve::Constant(1);
    engine::Curve m_alpha = engine::Curve::Constant(1);
    engine::Curve m_radius;
    engine::Curve m_height;  // of the line
};

// Makes the mesh of a strip, as seen from its own object.
class SpiralMeshGen : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SpiralMeshGen>& type);

    struct Station {
        engine::Vec3 pos;
        engine::Quat rot;
        float width = 0;
        float alpha = 0;
    };
    static engine::Vec3 GetCentrePos(const SpiralStrip& strip, float t);
    static Station GetSpiralPos(const SpiralStrip& strip, float t);  // without width and alpha
    static Station Evaluate(const SpiralStrip& strip, float t, bool twistedMesh);

    engine::Mesh& CreateMesh(const SpiralStrip& strip) const;  // lives until someone destroys it
    void SetMesh(engine::Ref<engine::Mesh> mesh);
    engine::Mesh* MeshAsset() const { return m_meshAsset.Get(); }

    engine::Vec3 PointToMeshSpace(engine::Vec3 point, const SpiralStrip& strip) const;
    engine::Vec3 DirectionToMeshSpace(engine::Vec3 direction, const SpiralStrip& strip) const;

private:
    engine::Ref<engine::Mesh> m_meshAsset;
};
