#pragma once

#include <string>
#include <vector>

#include "game/social/ui/page/guild_scroll_view.h"

// The heads of the members' columns. A tap sorts the list by one, another tap turns it round. The list begins with rank
// points, so a first tap on these turns it, too.
class GuildMemberColumnHeaders : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<GuildMemberColumnHeaders>& type);

    void OnCreated() override;

private:
    template <GuildSortOrder order>
    void Sort() {
        ApplySortOrder(order);
    }
    void ApplySortOrder(GuildSortOrder order);

    engine::Ref<GuildScrollView> m_scrollView;
    std::vector<SortingColumn> m_columns;
    std::string m_audioOnSort = "UI_Click";
};
