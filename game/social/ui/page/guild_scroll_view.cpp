#include "game/social/ui/page/guild_scroll_view.h"

#include <algorithm>
#include <limits>

#include "engine/canvas/canvas_update.h"
#include "game/social/model/guilds/guilds_provider.h"
#include "game/social/model/players/social_data_store.h"
#include "game/widgets/parts.h"

const engine::EnumTable& EnumTableOf(GuildScrollView::GuildScrollViewType) {
    static constexpr engine::EnumMember members[] = {{"Members", 0}, {"Guilds", 1}};
    static constexpr engine::EnumTable table{"GuildScrollView.GuildScrollViewType", members};
    return table;
}

void GuildScrollView::Describe(engine::TypeBuilder<GuildScrollView>& type) {
    type.Class<engine::Component>("GuildScrollView");
    ENGINE_FIELDS(m_viewType, m_rowTemplate, m_gridContainer, m_cullingBoundsTop, m_cullingBoundsBot,
                  m_contentBottomPadding, m_emptyNotice);
}

// --- Its life

void GuildScrollView::OnCreated() {
    m_rowTemplate->SetActive(false);
}

void GuildScrollView::OnEnabled() {
    if (m_viewType == GuildScrollViewType::Members) {
        m_listening.To(Messages::OnPlayerGuildStateChanged, this, &GuildScrollView::OnPlayerGuildStateChanged);
        m_listening.To(Messages::OnGuildMemberListUpdate, this, &GuildScrollView::OnGuildMemberListUpdate);
        TakeCurrentGuild();
    } else {
        m_listening.To(Messages::OnKnownGuildDataUpdated, this, &GuildScrollView::OnKnownGuildDataUpdated);
    }
    RefreshEntireList();
}

void GuildScrollView::TakeCurrentGuild() {
    m_displayedGuildId = SocialDataStore::Instance()->CurrentGuildId();
}

void GuildScrollView::OnPlayerGuildStateChanged() {
    TakeCurrentGuild();
    RefreshEntireList();
}

void GuildScrollView::OnGuildMemberListUpdate(const std::string& guildId) {
    if (guildId == m_displayedGuildId) RefreshEntireList();
}

void GuildScrollView::OnKnownGuildDataUpdated(GuildSource listType) {
    if (listType == GuildSource::Recommended || listType == GuildSource::SearchResults) RefreshEntireList();
}

// --- The rows

bool GuildScrollView::ShowsSearch() const {
    const engine::Ref<GuildsProvider> guilds = GuildsProvider::Instance();
    return m_viewType == GuildScrollViewType::Guilds && guilds && guilds->HasSearchQuery();
}

std::vector<std::any> GuildScrollView::Items() const {
    std::vector<std::any> items;
    const engine::Ref<SocialDataStore> store = SocialDataStore::Instance();
    if (m_viewType == GuildScrollViewType::Guilds) {
        for (GuildProfilePtr& guild :
             store->GetSortedListOfKnownGuilds(ShowsSearch() ? GuildSource::SearchResults : GuildSource::Recommended))
            items.emplace_back(std::move(guild));
    } else if (const GuildPtr guild = store->GetGuild(m_displayedGuildId)) {
        for (SocialPlayerPtr& member : guild->GetSortedMemberList(m_memberSortOrder))
            items.emplace_back(std::move(member));
        if (m_reversedSortOrder) std::ranges::reverse(items);
    }
    return items;
}

void GuildScrollView::RefreshEntireList() {
    if (!sceneObject().IsActiveInHierarchy()) return;
    const std::vector<std::any> items = Items();
    while (m_allocatedRows.size() < items.size()) AddRow();
    auto* const scrollView = GetComponent<engine::ScrollView>();
    for (std::size_t i = 0; i < m_allocatedRows.size(); ++i) {
        if (i < items.size()) m_allocatedRows[i]->Refresh(static_cast<int>(i), items[i], scrollView);
        m_allocatedRows[i]->sceneObject().SetActive(i < items.size());
    }
    ShowPart(m_emptyNotice, items.empty() && ShowsSearch());
    if (m_contentBottomPadding)
        m_contentBottomPadding->SetSiblingIndex(m_contentBottomPadding->Parent()->ChildCount() - 1);
    ScrollToTop();
    engine::CanvasUpdate::RebuildNow(*m_gridContainer);
}

void GuildScrollView::AddRow() {
    engine::SceneObject& row = engine::Instantiate(*m_rowTemplate, &m_gridContainer->sceneObject());
    m_allocatedRows.emplace_back(row.GetComponent<AbstractSocialRow>());
}

void GuildScrollView::ScrollToTop() {
    m_gridContainer->SetAnchoredPosition({m_gridContainer->AnchoredPosition().x, 0});
}

void GuildScrollView::SetGuildMemberSortOrder(GuildSortOrder sortOrder, bool reversedSortOrder) {
    m_memberSortOrder = sortOrder;
    m_reversedSortOrder = reversedSortOrder;
    RefreshEntireList();
    if (auto* const scrollView = GetComponent<engine::ScrollView>())
        scrollView->SetNormalizedPosition(engine::Axis::Vertical, 1);
}

float GuildScrollView::FeedCullingTop() const {
    return m_cullingBoundsTop ? m_cullingBoundsTop->transform().Position().y : std::numeric_limits<float>::infinity();
}

float GuildScrollView::FeedCullingBottom() const {
    return m_cullingBoundsBot ? m_cullingBoundsBot->transform().Position().y : -std::numeric_limits<float>::infinity();
}
