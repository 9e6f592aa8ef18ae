/*
 * Looks up the chest's definition by id and puts its preview image in the picture and its
 * localised name in the second line, leaving the main line alone.
 */
#include "game/frontend/rewards/content_info_instant_gacha.h"

#include "game/meta/chests/records/comet_definition.h"

void ContentInfoInstantGacha::Describe(engine::TypeBuilder<ContentInfoInstantGacha>& type) {
    type.Class<ContentInfoWidget>("ContentInfoInstantGacha");
    ENGINE_FIELDS(m_contentImage);
}

void ContentInfoInstantGacha::Init(const std::string& gachaBoxId) const {
    const CometDefinition& comet = CometDefinition::Get(gachaBoxId);
    m_contentImage->SetSprite(comet.PreviewImage());
    SetAndShowSubtitle(comet.LocalizedName());
}
