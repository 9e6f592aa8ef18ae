#include "game/social/ui/feed/feed_filter_cycler.h"

#include <utility>

#include "engine/base/letter_case.h"
#include "game/core/text/text.h"
#include "game/social/model/players/social_data_store.h"

void FeedFilterCycler::Describe(engine::TypeBuilder<FeedFilterCycler>& type) {
    type.Class<engine::Component>("FeedFilterCycler");
    ENGINE_FIELDS(m_filterableEventTypes, m_filterText, m_feedPanel);
    type.Operation("CycleFilter", &FeedFilterCycler::CycleFilter);
}

// The list begins without a filter each time it is shown, and with each guild.
void FeedFilterCycler::OnEnabled() {
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &FeedFilterCycler::OnPlayerGuildStateChanged);
    m_guildId = SocialDataStore::Instance()->CurrentGuildId();
    ShowAll();
}

// The same guild comes again after each lost connection.
void FeedFilterCycler::OnPlayerGuildStateChanged() {
    const std::string guildId = SocialDataStore::Instance()->CurrentGuildId();
    if (std::exchange(m_guildId, guildId) != guildId) ShowAll();
}

void FeedFilterCycler::ShowAll() {
    m_currentFilterIndex.reset();
    ApplyFilter();
}

void FeedFilterCycler::CycleFilter() {
    std::size_t next = m_currentFilterIndex ? *m_currentFilterIndex + 1 : 0;
    const auto isAllowed = [](const std::string& eventType) {
        return SocialDataStore::Instance()->LocalPlayerHasPermissionToViewGuildFeedEvent(eventType);
    };
    while (next < m_filterableEventTypes.size() && !isAllowed(m_filterableEventTypes[next])) ++next;
    if (next == m_filterableEventTypes.size()) return ShowAll();
    m_currentFilterIndex = next;
    ApplyFilter();
}

void FeedFilterCycler::ApplyFilter() {
    std::string text = "STR_SOCIAL_GUILDS_NOFILTER";
    if (m_currentFilterIndex) {
        const std::string& eventType = m_filterableEventTypes[*m_currentFilterIndex];
        m_feedPanel->ApplyEventFilter(eventType);
        text = "STR_SOCIAL_GUILDS_FILTER_" + engine::UpperCase(eventType);
    } else {
        m_feedPanel->ClearEventFilter();
    }
    if (m_filterText) m_filterText->SetText(QM::Text::Get(text));
}
