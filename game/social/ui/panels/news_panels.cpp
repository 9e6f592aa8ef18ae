#include "game/social/ui/panels/news_panels.h"

#include "game/core/utilities/extension_methods.h"
#include "game/social/model/players/social_player.h"

Words ForMarkup(engine::Color color) {
    return Words(QM::ExtensionMethods::ToHex(color, false));
}

void FeedEventPanel_News::Describe(engine::TypeBuilder<FeedEventPanel_News>& type) {
    type.Class<FeedEventPanel>("FeedEventPanel_News");
    ENGINE_FIELDS(m_bar, m_otherBar);
}

void FeedEventPanel_News::PaintBars(engine::Color color) const {
    for (const engine::Ref<engine::Image>& bar : {m_bar, m_otherBar})
        if (bar) bar->SetColor(color);
}

// --- The guild

void FeedEventPanel_Guild::GuildEventColors::Describe(engine::TypeBuilder<GuildEventColors>& type) {
    type.Record("FeedEventPanel_Guild.GuildEventColors");
    ENGINE_FIELDS(m_event, m_barColor, m_textColor);
}

void FeedEventPanel_Guild::Describe(engine::TypeBuilder<FeedEventPanel_Guild>& type) {
    type.Class<FeedEventPanel_News>("FeedEventPanel_Guild");
    ENGINE_FIELDS(m_message, m_eventColors);
}

FeedEventPanel_Guild::GuildEventColors FeedEventPanel_Guild::ColorsOf(FeedEventGuild::EventSubType event) const {
    constexpr engine::Color c_grey{0.5f, 0.5f, 0.5f, 1};
    GuildEventColors colors{event, c_grey, {1, 1, 1, 1}};
    for (const GuildEventColors& candidate : m_eventColors)
        if (candidate.m_event == event) colors = candidate;
    return colors;
}

void FeedEventPanel_Guild::Refresh() {
    using enum FeedEventGuild::EventSubType;
    FeedEventPanel_News::Refresh();
    const auto* const event = EventAs<FeedEventGuild>();
    if (!event) return;
    const FeedEventGuild::EventSubType what = event->GuildEventSubType();
    if (what == Invalid) {
        m_message->SetText({});
        return Hide();
    }
    constexpr const char* c_words[] = {"", "JOINED", "LEFT", "CREATED", "DISBANDED", "KICKED"};
    const GuildEventColors colors = ColorsOf(what);
    const ShortName player(event->PlayerDisplayName());
    const ShortName guild(event->GuildName());
    const Words color = ForMarkup(colors.m_textColor);
    const std::string id = "STR_SOCIAL_GUILDS_MEMBEREVENT_";
    const Wording sentence = what == Renamed ? Wording(id + "GUILDRENAMED", player, guild, color)
                             : Feed()->FeedType() == FeedType::Guild
                                 ? Wording(id + c_words[static_cast<int>(what)] + "_GUILD", player, color)
                                 : Wording(id + c_words[static_cast<int>(what)] + "_PERSONAL", player, guild, color);
    m_message->SetText(sentence.ForLabel());
    PaintBars(colors.m_barColor);
}

// --- Names, roles and realms

void FeedEventPanel_Rename::Describe(engine::TypeBuilder<FeedEventPanel_Rename>& type) {
    type.Class<FeedEventPanel_News>("FeedEventPanel_Rename");
    ENGINE_FIELDS(m_info, m_barColor, m_textColor);
}

void FeedEventPanel_Rename::Refresh() {
    FeedEventPanel_News::Refresh();
    const auto* const event = EventAs<FeedEventRename>();
    if (!event) return;
    m_info->SetText(Wording("STR_SOCIAL_EVENT_RENAME", ShortName(event->NameBefore()), ShortName(event->NameAfter()),
                            ForMarkup(m_textColor))
                        .ForLabel());
    PaintBars(m_barColor);
}

void FeedEventPanel_RoleChange::Describe(engine::TypeBuilder<FeedEventPanel_RoleChange>& type) {
    type.Class<FeedEventPanel_News>("FeedEventPanel_RoleChange");
    ENGINE_FIELDS(m_info, m_barColorPromote, m_textColorPromote, m_barColorDemote, m_textColorDemote);
}

void FeedEventPanel_RoleChange::Refresh() {
    FeedEventPanel_News::Refresh();
    const auto* const event = EventAs<FeedEventRoleChange>();
    if (!event) return;
    const bool isPromoted = event->Promotion();
    m_info->SetText(Wording(isPromoted ? "STR_SOCIAL_EVENT_ROLECHANGE_PROMOTED" : "STR_SOCIAL_EVENT_ROLECHANGE_DEMOTED",
                            ShortName(event->PlayerDisplayName()), Words(SocialPlayer::RoleLocalised(event->NewRole())),
                            ShortName(event->ActingPlayerName()),
                            ForMarkup(isPromoted ? m_textColorPromote : m_textColorDemote))
                        .ForLabel());
    PaintBars(isPromoted ? m_barColorPromote : m_barColorDemote);
}

void FeedEventPanel_TierChange::Describe(engine::TypeBuilder<FeedEventPanel_TierChange>& type) {
    type.Class<FeedEventPanel_News>("FeedEventPanel_TierChange");
    ENGINE_FIELDS(m_info, m_realmUpColor, m_realmDownColor);
}

void FeedEventPanel_TierChange::Refresh() {
    FeedEventPanel_News::Refresh();
    const auto* const event = EventAs<FeedEventTierChange>();
    if (!event || event->TierDiff() == 0) return;
    const bool isHigher = event->TierDiff() > 0;
    m_info->SetText(Wording(isHigher ? "STR_FEED_REALM_UP" : "STR_FEED_REALM_DOWN").ForLabel());
    PaintBars(isHigher ? m_realmUpColor : m_realmDownColor);
}
