#pragma once

#include <memory>
#include <vector>

#include "engine/shown/models/renderer.h"
#include "game/core/services/singleton.h"
#include "game/sim/entities/entity_handle.h"

// The soft spots under all units, as one mesh. Its object lies at the world's origin.
class BlobShadowManager : public QM::SceneSingleton<BlobShadowManager> {
public:
    static void Describe(engine::TypeBuilder<BlobShadowManager>& type);

    struct BlobShadow {
        int m_blobId = 0;  // which of the unit's places for one
        EntityHandle m_entityRef;
        float m_alpha = 0;
        float m_halfWidth = 0;
        float m_halfLength = 0;
        // As last seen: it fades where it was.
        engine::Vec3 m_pos;
        engine::Vec3 m_fwd;
        engine::Vec3 m_right;
    };
    using Blobs = std::vector<std::shared_ptr<BlobShadow>>;

    std::shared_ptr<BlobShadow> AllocBlobShadow(LockstepEntity& entity, int id, float width, float length);
    static void ReleaseBlobShadow(Blobs& blobs);  // they fade out by themselves; the slots are empty afterwards
    void Clear() { m_blobShadows.clear(); }

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    static bool Advance(BlobShadow& blob, float seconds);  // false: it has faded out
    void Resize(int quads);
    void WriteQuad(const BlobShadow& blob, std::size_t quad);

    engine::Ref<engine::Material> m_blobShadowMaterial;
    std::unique_ptr<engine::Mesh> m_mesh;
    engine::Ref<engine::MeshRenderer> m_meshRenderer;
    Blobs m_blobShadows;
};
