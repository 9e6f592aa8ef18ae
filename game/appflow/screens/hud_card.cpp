/*
 * Shows one unit's card, which needs pictures that may not be known yet. If they are not,
 * OnCreated hides the card, and a later OnEnabled sets it up. Each update then passes on the side
 * that the animation wants.
 */
#include "game/appflow/screens/hud_card.h"

#include "game/appflow/states/bundles_check_progress.h"
#include "game/player/catalogue/unit_catalogue.h"

namespace {

bool ArePicturesKnown() {
    // Without a provider there is nothing to wait for.
    return !BundlePreLoaderProvider::HasInstance() || BundlePreLoaderProvider::Instance()->IsDone();
}

}  // namespace

void LoadingScreenHUDCard::Describe(engine::TypeBuilder<LoadingScreenHUDCard>& type) {
    type.Class<engine::Component>("LoadingScreenHUDCard");
    ENGINE_FIELDS(m_card, m_unitId, m_showAbilityFromAnim);
}

void LoadingScreenHUDCard::OnCreated() {
    m_reachedTooEarly = !ArePicturesKnown();
    m_reachedTooEarly ? m_card->sceneObject().SetActive(false) : SetUpCard();
}

void LoadingScreenHUDCard::OnEnabled() {
    // Only being enabled again retries; if the pictures are still missing, the mark stays for the
    // next time.
    if (!m_reachedTooEarly || !ArePicturesKnown()) return;
    m_reachedTooEarly = false;
    SetUpCard();
}

void LoadingScreenHUDCard::SetUpCard() {
    const UnitDefinition* const unit = UnitCatalogue::Current().Find(m_unitId);
    if (unit) {
        m_card->RefreshContents(unit);
        m_card->SetState(HUDCard::State::Unselected);
    }
    // Also brings back a card hidden by OnCreated, while an unknown unit leaves it hidden.
    m_card->sceneObject().SetActive(unit != nullptr);
}

void LoadingScreenHUDCard::OnUpdate() {
    // Acts only on a change, so the card is not told to turn in every frame.
    if (m_card->IsInAbilityMode() == m_showAbilityFromAnim) return;
    m_card->SetAbilityMode(m_showAbilityFromAnim, !m_showAbilityFromAnim);
}
