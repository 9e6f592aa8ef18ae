/*
 * Draws all blob shadows as quads of a single mesh, rewritten in each late update. The manager's
 * list and whoever asked for a blob share its ownership, so a released blob lives on in the list
 * until it has faded. Each update first makes room for the whole list, then moves and fades every
 * blob, writes those that remain and drops the others.
 */
#include "game/camera/looks/blob_shadow_manager.h"

#include <algorithm>

#include "engine/shown/new_asset.h"
#include "engine/time/clock.h"
#include "game/sim/entities/entity.h"

void BlobShadowManager::Describe(engine::TypeBuilder<BlobShadowManager>& type) {
    type.Class<QM::SceneSingleton<BlobShadowManager>>("BlobShadowManager");
    type.UpdatePriority(100);  // after the units have moved
    ENGINE_FIELDS(m_blobShadowMaterial);
}

void BlobShadowManager::OnCreated() {
    OnAwake(this);
    // m_mesh owns the mesh that the filter shows, so it has to last as long as the filter uses it.
    m_mesh = engine::MakeAsset<engine::Mesh>("Blob shadows");
    sceneObject().AddComponent<engine::MeshFilter>().SetSharedMesh(*m_mesh);
    m_meshRenderer = sceneObject().AddComponent<engine::MeshRenderer>();
    m_meshRenderer->SetSharedMaterial(m_blobShadowMaterial);
}

std::shared_ptr<BlobShadowManager::BlobShadow> BlobShadowManager::AllocBlobShadow(LockstepEntity& entity, int id,
                                                                                  float width, float length) {
    // The reference is to the blob and not to its slot in the list, so it holds even when the list
    // grows later.
    BlobShadow& blob = *m_blobShadows.emplace_back(std::make_shared<BlobShadow>());
    blob.m_blobId = id;
    blob.m_entityRef = entity;
    blob.m_halfWidth = width / 2;
    blob.m_halfLength = length / 2;
    return m_blobShadows.back();
}

void BlobShadowManager::ReleaseBlobShadow(Blobs& blobs) {
    for (std::shared_ptr<BlobShadow>& blob : blobs) {
        // The caller's slot is emptied, while the manager's own pointer keeps the blob for its
        // fade. Clearing the handle is what starts that fade.
        if (blob) std::exchange(blob, nullptr)->m_entityRef.Clear();
    }
}

void BlobShadowManager::OnLateUpdate() {
    // Sized for the list before anything fades out, so every index that WriteQuad gets below lies
    // within the mesh.
    Resize(static_cast<int>(m_blobShadows.size()));
    std::size_t quads = 0;
    // Runs from back to front: erase returns the place after the removed blob, and the next step
    // down reaches the one before it.
    for (auto blob = m_blobShadows.end(); blob != m_blobShadows.begin();) {
        if (Advance(**--blob, engine::Clock::DeltaTime())) {
            WriteQuad(**blob, quads++);
        } else {
            blob = m_blobShadows.erase(blob);
        }
    }
    // Unused quads collapse into a single point, so none of an earlier frame's shadows stay
    // visible.
    std::ranges::fill(std::span(m_mesh->vertices).subspan(4 * quads), engine::Vec3{});
    m_meshRenderer->SetEnabled(quads > 0);
}

bool BlobShadowManager::Advance(BlobShadow& blob, float seconds) {
    const LockstepEntity* const unit = blob.m_entityRef.Get();
    // Fading in takes one second, fading out from full strength half a second. A blob at 0.5
    // without its unit is gone after 0.25 seconds.
    blob.m_alpha = std::min(blob.m_alpha + (unit ? seconds : -2 * seconds), 1.0f);
    if (!unit) return blob.m_alpha > 0;
    const engine::Matrix4 placement = unit->transform().LocalToWorld();  // mirrored for one of the players
    blob.m_pos = unit->GetBlobShadowWorldPos(blob.m_blobId);
    // Normalizing removes the unit's scale, so only the lengths given to AllocBlobShadow set the
    // size.
    blob.m_fwd = Normalized(placement.Direction({0, 0, 1})) * blob.m_halfLength;
    blob.m_right = Normalized(placement.Direction({1, 0, 0})) * blob.m_halfWidth;
    return true;
}

void BlobShadowManager::WriteQuad(const BlobShadow& blob, std::size_t quad) {
    const engine::Vec3 front = blob.m_pos + blob.m_fwd, back = blob.m_pos - blob.m_fwd;
    // The corners are world positions, which is right only while the mesh's object lies at the
    // origin. Their order matches the texture coordinates in Resize.
    const engine::Vec3 corners[] = {front - blob.m_right, front + blob.m_right, back + blob.m_right,
                                    back - blob.m_right};
    for (std::size_t corner = 0; corner < 4; ++corner) {
        m_mesh->vertices[4 * quad + corner] = corners[corner];
        m_mesh->colors[4 * quad + corner] = {255, 255, 255, static_cast<std::uint8_t>(blob.m_alpha * 255)};
    }
}

void BlobShadowManager::Resize(int quads) {
    // From 16 quads, a need for 17 gives 32. With 100 quads and a need for 30, the 70 spare exceed
    // 64, so it shrinks to 46. The margin avoids rebuilding at every small change.
    constexpr int c_step = 16, c_mostSpare = 64;
    const int capacity = static_cast<int>(m_mesh->vertices.size()) / 4;
    const bool grows = capacity == 0 || capacity < quads;
    if (!grows && capacity - quads <= c_mostSpare) return;
    const int wanted = grows ? std::max(quads, capacity + c_step) : quads + c_step;
    // This drops the old quads altogether; the caller must write them all again, as OnLateUpdate
    // does.
    m_mesh->Clear();
    std::vector<int> indices;
    for (int quad = 0; quad < wanted; ++quad) {
        m_mesh->uv.insert(m_mesh->uv.end(), {{0, 0}, {1, 0}, {1, 1}, {0, 1}});
        for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(4 * quad + corner);
    }
    m_mesh->vertices.resize(m_mesh->uv.size());
    m_mesh->colors.resize(m_mesh->uv.size());
    m_mesh->SetTriangles(std::move(indices));
}
