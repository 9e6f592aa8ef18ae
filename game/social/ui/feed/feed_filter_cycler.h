#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/core/messages/listening.h"
#include "game/social/ui/feed/feed_panel.h"
#include "game/ui/text/ui_text.h"

// The button that goes through the kinds of events that a feed can be narrowed to, and back to all of them.
class FeedFilterCycler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<FeedFilterCycler>& type);

    void CycleFilter();

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    void OnPlayerGuildStateChanged();
    void ShowAll();
    void ApplyFilter();

    std::vector<std::string> m_filterableEventTypes;
    engine::Ref<UIText> m_filterText;  // may be none
    engine::Ref<UIPanel_Feed> m_feedPanel;

    std::optional<std::size_t> m_currentFilterIndex;
    std::string m_guildId;  // whose feed it is
    QM::Listening m_listening;
};
