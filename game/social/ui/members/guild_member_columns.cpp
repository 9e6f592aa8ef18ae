#include "game/social/ui/members/guild_member_columns.h"

#include "game/audio/playback/audio_controller.h"

void GuildMemberColumnHeaders::Describe(engine::TypeBuilder<GuildMemberColumnHeaders>& type) {
    using Headers = GuildMemberColumnHeaders;
    type.Class<engine::Component>("GuildMemberColumnHeaders");
    ENGINE_FIELDS(m_scrollView, m_columns, m_audioOnSort);
    type.Operation("ButtonPressed_SortByRankPoints", &Headers::Sort<GuildSortOrder::RankPoints>);
    type.Operation("ButtonPressed_SortByRole", &Headers::Sort<GuildSortOrder::Permissions>);
    type.Operation("ButtonPressed_SortByName", &Headers::Sort<GuildSortOrder::Name>);
    type.Operation("ButtonPressed_SortByStatus", &Headers::Sort<GuildSortOrder::LastSeen>);
    type.Operation("ButtonPressed_SortByLevel", &Headers::Sort<GuildSortOrder::Level>);
    type.Operation("ButtonPressed_SortByChestPoints", &Headers::Sort<GuildSortOrder::ChestContribution>);
    type.Operation("ButtonPressed_SortByCardDonations", &Headers::Sort<GuildSortOrder::CardDonations>);
}

void GuildMemberColumnHeaders::OnCreated() {
    for (const SortingColumn& column : m_columns) column.SortArrow()->SetActive(false);
}

void GuildMemberColumnHeaders::ApplySortOrder(GuildSortOrder order) {
    for (SortingColumn& column : m_columns) {
        const bool isChosen = column.SortOrder() == order;
        column.SortArrow()->SetActive(isChosen);
        if (!isChosen) continue;
        const bool reversed = m_scrollView->GetGuildMemberSortOrder() == order && !column.Reversed();
        column.SetReversed(reversed);
        m_scrollView->SetGuildMemberSortOrder(order, reversed);
        column.SortArrow()->transform().SetLocalScale({1, column.DefaultIsAscending() == reversed ? 1.0f : -1.0f, 1});
    }
    AudioController::Play(m_audioOnSort);
}
