#pragma once

#include <any>
#include <string>
#include <vector>

#include "engine/canvas/rect_transform.h"
#include "game/core/messages/listening.h"
#include "game/social/model/guilds/guild.h"
#include "game/widgets/navigation/lists/list_parts.h"

// The guilds that the player may join, or the members of the player's own. It lies beside its ScrollView.
class GuildScrollView : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildScrollView>& type);

    enum class GuildScrollViewType { Members, Guilds };
    friend const engine::EnumTable& EnumTableOf(GuildScrollViewType);

    void RefreshEntireList();  // back to its top
    void ScrollToTop();
    void SetGuildMemberSortOrder(GuildSortOrder sortOrder, bool reversedSortOrder);
    GuildSortOrder GetGuildMemberSortOrder() const { return m_memberSortOrder; }

    // World heights, between which a row can be seen.
    float FeedCullingTop() const;
    float FeedCullingBottom() const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    bool ShowsSearch() const;
    std::vector<std::any> Items() const;  // for the rows
    void AddRow();
    void TakeCurrentGuild();

    void OnPlayerGuildStateChanged();
    void OnGuildMemberListUpdate(const std::string& guildId);
    void OnKnownGuildDataUpdated(GuildSource listType);

    GuildScrollViewType m_viewType = GuildScrollViewType::Members;
    engine::Ref<engine::SceneObject> m_rowTemplate;
    engine::Ref<engine::RectTransform> m_gridContainer;
    engine::Ref<engine::SceneObject> m_cullingBoundsTop, m_cullingBoundsBot;  // without them all can be seen
    engine::Ref<engine::SceneObject> m_contentBottomPadding;
    engine::Ref<engine::SceneObject> m_emptyNotice;  // after a search without results

    std::vector<engine::Ref<AbstractSocialRow>> m_allocatedRows;
    GuildSortOrder m_memberSortOrder = GuildSortOrder::RankPoints;
    bool m_reversedSortOrder = false;
    std::string m_displayedGuildId;
    QM::Listening m_listening;
};
