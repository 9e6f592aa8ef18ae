#include "game/meta/chests/ui/previews/tier_gacha_contents_preview.h"

void TierGachaContentsPreview::Describe(engine::TypeBuilder<TierGachaContentsPreview>& type) {
    type.Class<engine::Component>("TierGachaContentsPreview");
}

void TierGachaContentsPreview::SetType(const std::string& /*gachaType*/) {}
void TierGachaContentsPreview::Refresh(int /*tier*/) {}
