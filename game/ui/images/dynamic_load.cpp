#include "game/ui/images/dynamic_load.h"

#include "engine/canvas/image.h"
#include "engine/content/content.h"

void UIDynamicLoad::Describe(engine::TypeBuilder<UIDynamicLoad>& type) {
    type.Class<engine::Component>("UIDynamicLoad");
    type.Field("m_resourcePath", &UIDynamicLoad::m_resourcePath);
}

void UIDynamicLoad::OnEnabled() {
    if (m_resourcePath.empty()) return;
    if (auto* const image = GetComponent<engine::Image>()) {
        if (!image->GetSprite()) image->SetSprite(engine::Resources::Load<engine::Sprite>(m_resourcePath));
    } else if (auto* const raw = GetComponent<engine::RawImage>()) {
        if (!raw->GetTexture()) raw->SetTexture(engine::Resources::Load<engine::Texture>(m_resourcePath));
    }
}

void UIDynamicLoad::OnDisabled() {
    if (auto* const image = GetComponent<engine::Image>(); image && image->GetSprite()) {
        image->SetSprite(nullptr);
    } else if (auto* const raw = GetComponent<engine::RawImage>()) {
        raw->SetTexture(nullptr);
    }
}
