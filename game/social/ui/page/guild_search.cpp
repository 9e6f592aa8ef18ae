#include "game/social/ui/page/guild_search.h"

#include "engine/base/letter_case.h"
#include "game/core/text/text.h"
#include "game/social/model/guilds/guilds_provider.h"

void GuildSearchField::Describe(engine::TypeBuilder<GuildSearchField>& type) {
    type.Class<engine::Component>("GuildSearchField");
    type.Operation("OnSearchSubmitted", &GuildSearchField::OnSearchSubmitted);
    type.Operation("OnSearchCancelled", &GuildSearchField::OnSearchCancelled);
}

// Who comes back here, after a battle or out of a guild, begins anew.
void GuildSearchField::OnEnabled() {
    m_inputField = GetComponent<InputFieldEx>();
    const engine::Ref<GuildsProvider> guilds = GuildsProvider::Instance();
    if (guilds && guilds->HasSearchQuery()) OnSearchCancelled();
}

void GuildSearchField::Search(const std::string& query) {
    if (const engine::Ref<GuildsProvider> guilds = GuildsProvider::Instance()) guilds->SetSearchQuery(query);
}

// Without an on-screen keyboard each end of an edit comes as a submit.
void GuildSearchField::OnSearchSubmitted() {
    if (m_inputField->LastEnd() == engine::EditEnd::Cancelled) return OnSearchCancelled();
    Search(m_inputField->Text());
}

void GuildSearchField::OnSearchCancelled() {
    m_inputField->SetText({});
    Search({});
}

void GuildViewStateLabel::Describe(engine::TypeBuilder<GuildViewStateLabel>& type) {
    type.Class<engine::Component>("GuildViewStateLabel");
}

void GuildViewStateLabel::OnStarted() {
    m_label = GetComponent<UIText>();
    m_listening.To(Messages::OnKnownGuildDataUpdated, this, &GuildViewStateLabel::OnKnownGuildDataUpdated);
    OnKnownGuildDataUpdated(GuildSource::Recommended);
}

void GuildViewStateLabel::OnKnownGuildDataUpdated(GuildSource type) {
    if (type != GuildSource::Recommended && type != GuildSource::SearchResults) return;
    m_label->SetText(QM::Text::Get("STR_SOCIAL_GUILDS_VIEWSTATE_" + engine::UpperCase(engine::EnumName(type))));
}

void GuildLandingPage::Describe(engine::TypeBuilder<GuildLandingPage>& type) {
    type.Class<engine::Component>("GuildLandingPage");
}
