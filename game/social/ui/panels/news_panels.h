#pragma once

#include <vector>

#include "engine/canvas/image.h"
#include "game/social/ui/feed/feed_event_panel.h"
#include "game/ui/text/ui_text.h"
#include "game/ui/text/wording.h"

Words ForMarkup(engine::Color color);  // for a sentence that colours a name

// Small news: one sentence between two thin bars of one colour. The names in it have a colour, too.
class FeedEventPanel_News : public FeedEventPanel {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_News>& type);

protected:
    void PaintBars(engine::Color color) const;

private:
    engine::Ref<engine::Image> m_bar;
    engine::Ref<engine::Image> m_otherBar;  // may be none
};

// Somebody came into the guild or left it, or it has another name.
class FeedEventPanel_Guild : public FeedEventPanel_News {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_Guild>& type);

    struct GuildEventColors {
        static void Describe(engine::TypeBuilder<GuildEventColors>& type);

        FeedEventGuild::EventSubType m_event = FeedEventGuild::EventSubType::Invalid;
        engine::Color m_barColor;
        engine::Color m_textColor;
    };

    void Refresh() override;

private:
    GuildEventColors ColorsOf(FeedEventGuild::EventSubType event) const;

    engine::Ref<UIText> m_message;
    std::vector<GuildEventColors> m_eventColors;  // of several for one event the last counts
};

class FeedEventPanel_Rename : public FeedEventPanel_News {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_Rename>& type);

    void Refresh() override;

private:
    engine::Ref<UIText> m_info;
    engine::Color m_barColor, m_textColor;
};

class FeedEventPanel_RoleChange : public FeedEventPanel_News {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_RoleChange>& type);

    void Refresh() override;

private:
    engine::Ref<UIText> m_info;
    engine::Color m_barColorPromote, m_textColorPromote;
    engine::Color m_barColorDemote, m_textColorDemote;
};

// The player has reached another realm, or fallen back to one.
class FeedEventPanel_TierChange : public FeedEventPanel_News {
public:
    static void Describe(engine::TypeBuilder<FeedEventPanel_TierChange>& type);

    void Refresh() override;

private:
    engine::Ref<UIText> m_info;
    engine::Color m_realmUpColor, m_realmDownColor;
};
