/*
 * Keeps the id of one unit and shows that unit as a card, a picture or both. ShowUnit stores the
 * id, and names, pictures and tooltips are then looked up from it whenever they are needed. No
 * pointer to the definition is kept, so an unknown id simply finds nothing and each method has its
 * own answer to that.
 */
#include "game/frontend/rewards/content_info_named_unit.h"

#include <utility>

#include "game/core/text/capitals.h"
#include "game/frontend/cards/unit_tooltip.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/player/catalogue/unit_meta_data_index.h"

void ContentInfoNamedUnit::Describe(engine::TypeBuilder<ContentInfoNamedUnit>& type) {
    type.Class<ContentInfoWidget>("ContentInfoNamedUnit");
    ENGINE_FIELDS(m_cardView, m_contentImage, m_useMiniArtForCardView);
    type.Operation("OnClicked", &ContentInfoNamedUnit::OnClicked);
}

const UnitDefinition* ContentInfoNamedUnit::Unit() const {
    return GameConfigurationProvider::GetUnitDefinition(m_unitId);
}

std::string ContentInfoNamedUnit::NameOr(const std::string& unknown) const {
    return Unit() ? Unit()->UnitName() : unknown;
}

std::string ContentInfoNamedUnit::NameInCapitals() const {
    return Unit() ? QM::InCapitals(Unit()->UnitName()) : "[unknown unit: " + m_unitId + "]";
}

// The id is stored first because ShowCard and ShowPicture read it. With InPlaceOfCard the picture
// is drawn only if the template has no card view; with BesideCard it is drawn whenever there is an
// image.
void ContentInfoNamedUnit::ShowUnit(const std::string& unitId, SimpleFrontEndCardView::DisplayContext context,
                                    Picture picture) {
    m_unitId = unitId;
    if (m_cardView) ShowCard(context);
    if (m_contentImage && (picture == Picture::BesideCard || !m_cardView)) ShowPicture();
}

void ContentInfoNamedUnit::ShowCard(SimpleFrontEndCardView::DisplayContext context) const {
    m_cardView->ShowTooltipWhenClicked = true;
    m_cardView->Setup(m_unitId, context);
    m_cardView->UpdateState();
    m_cardView->RefreshUI(0);
}

// A missing index, or a unit without art, ends in a null picture. The image is switched on again
// as soon as a later unit has one.
void ContentInfoNamedUnit::ShowPicture() const {
    UnitMetaDataIndex* const index = UnitMetaDataIndex::Instance();
    UnitMetaDataIndex::UnitMetaData* const art = index ? index->GetUnitMetaData(m_unitId) : nullptr;
    engine::Sprite* const picture = !art                      ? nullptr
                                    : m_useMiniArtForCardView ? art->GetMiniCardSprite()
                                                              : art->GetCardSprite();
    m_contentImage->SetSprite(picture);
    m_contentImage->SetEnabled(picture != nullptr);  // without a picture it would be a white box
}

// For an unknown unit, or without a tooltip instance, onDismissed is not called.
void ContentInfoNamedUnit::DisplayRewardTooltip(std::function<void()> onDismissed) const {
    if (Unit() && UnitTooltip::Instance()) UnitTooltip::Instance()->Show(*Unit(), nullptr, std::move(onDismissed));
}
