#include "game/social/ui/donations/request_notices.h"

#include "game/core/text/text.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/social/model/donations/card_donation_helper.h"
#include "game/social/model/players/social_data_store.h"
#include "game/social/ui/members/guild_views.h"
#include "game/widgets/parts.h"

namespace {

void ShowCard(SimpleFrontEndCardView& view, const std::string& unitId) {
    view.Setup(unitId, SimpleFrontEndCardView::DisplayContext::EverywhereElse);
    view.RefreshUI(0);
}

}  // namespace

// --- The weekend

void UIDialog_CardRequestWeekendConstraint::Describe(engine::TypeBuilder<UIDialog_CardRequestWeekendConstraint>& type) {
    type.Class<UIDialog>("UIDialog_CardRequestWeekendConstraint");
    ENGINE_FIELDS(m_timer);
}

void UIDialog_CardRequestWeekendConstraint::Fill(const DialogDefinition_CardRequestWeekendConstraint& /*definition*/) {
    m_timer->SetEndTime(CardDonationHelper::EndOfWeekOrWeekend());
}

void UIDialog_CardRequestWeekendConstraint::OnUpdate() {
    UIDialog::OnUpdate();
    if (CardDonationHelper::IsLocalWeekend()) CloseNow();  // it has come
}

// --- The question

void UIDialog_CardRequestConfirmation::Describe(engine::TypeBuilder<UIDialog_CardRequestConfirmation>& type) {
    type.Class<UIDialog>("UIDialog_CardRequestConfirmation");
    ENGINE_FIELDS(m_cardView, m_requestCountLabel);
}

void UIDialog_CardRequestConfirmation::Fill(const DialogDefinition_CardRequestConfirmation& definition) {
    ShowCard(*m_cardView, definition.UnitId);
    const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(definition.UnitId);
    m_requestCountLabel->SetText(QM::Format("x{0}", CardDonationHelper::GetRequestLimit(unit)));
}

// --- The end

void UIDialog_CardRequestCompletedNotice::Describe(engine::TypeBuilder<UIDialog_CardRequestCompletedNotice>& type) {
    type.Class<UIDialog>("UIDialog_CardRequestCompletedNotice");
    ENGINE_FIELDS(m_headerText, m_progressBar, m_progressText, m_cardView, m_donatorListParent, m_donatorRowTemplate);
}

void UIDialog_CardRequestCompletedNotice::Fill(const DialogDefinition_CardRequestCompletedNotice& definition) {
    const int received = definition.ReceivedCount, requested = definition.RequestedCount;
    m_headerText->SetText(QM::Text::Get(received < requested ? "STR_DONATION_CONFIRMATION_HEADER_EXPIRED"
                                                             : "STR_DONATION_CONFIRMATION_HEADER_COMPLETED"));
    m_progressBar->FillToTargetValue(
        requested > 0 ? static_cast<float>(received) / static_cast<float>(requested) : 0.0f, true);
    m_progressText->SetText(QM::Format("{0}/{1}", received, requested));
    ShowCard(*m_cardView, definition.UnitId);
    for (const auto& child : m_donatorListParent->Children()) engine::Destroy(child.Get());
    for (const MinimalDonator& donator : definition.Donators) {
        DonatorRow& row = engine::Instantiate(*m_donatorRowTemplate, m_donatorListParent.Get());
        row.Populate(donator.playerId, donator.playerDisplayName);
        row.sceneObject().SetActive(true);
    }
}

void DonatorRow::Describe(engine::TypeBuilder<DonatorRow>& type) {
    type.Class<engine::Component>("DonatorRow");
    ENGINE_FIELDS(m_displayName, m_guildRole, m_presence, m_guildRoleSprites, m_noRoleSprite);
}

void DonatorRow::Populate(const std::string& playerId, const std::string& fallbackDisplayName) {
    const GuildPtr& guild = SocialDataStore::Instance()->CurrentGuild();
    const SocialPlayerPtr member = guild ? guild->GetMember(playerId) : nullptr;
    m_displayName->SetText(member ? ShownNameOf(*member).written : fallbackDisplayName);
    m_presence->Refresh(member.get());
    ShowPart(m_presence, member != nullptr);
    engine::Sprite* const role = member ? SpriteOf(member->Role(), m_guildRoleSprites) : nullptr;
    m_guildRole->SetSprite(role ? role : m_noRoleSprite.Get());
    ShowPart(m_guildRole, m_guildRole->GetSprite() != nullptr);
}
