/*
 * Loads a picture by its path on enabling, for the image or, failing that, the raw image beside
 * it, and empties that component on disabling. A picture that is already there takes precedence
 * over the loaded one.
 */
#include "game/ui/images/dynamic_load.h"

#include "engine/canvas/image.h"
#include "engine/content/content.h"

void UIDynamicLoad::Describe(engine::TypeBuilder<UIDynamicLoad>& type) {
    type.Class<engine::Component>("UIDynamicLoad");
    ENGINE_FIELDS(m_unload, m_resourcePath);
}

void UIDynamicLoad::OnEnabled() {
    if (m_resourcePath.empty()) return;
    engine::Texture* unused = nullptr;
    if (auto* const image = GetComponent<engine::Image>()) {
        auto* const sprite = engine::Resources::Load<engine::Sprite>(m_resourcePath);
        if (!image->GetSprite()) image->SetSprite(sprite);
        // Compared after the assignment: if both are the same, the loaded sprite is on show,
        // whether set just now or before, and its pixels must stay.
        if (sprite && image->GetSprite() != sprite) unused = sprite->GetTexture();
    } else if (auto* const raw = GetComponent<engine::RawImage>()) {
        auto* const texture = engine::Resources::Load<engine::Texture>(m_resourcePath);
        if (!raw->GetTexture()) raw->SetTexture(texture);
        if (raw->GetTexture() != texture) unused = texture;
    }
    if (unused && m_unload) unused->UnloadPixels();
}

void UIDynamicLoad::OnDisabled() {
    if (auto* const image = GetComponent<engine::Image>(); image && image->GetSprite()) {
        image->SetSprite(nullptr);
    } else if (auto* const raw = GetComponent<engine::RawImage>()) {
        raw->SetTexture(nullptr);
    }
}
