/*
 * Shows in short how the guild's event stands, always asking SocialDataStore and keeping no event
 * of its own. Enabling, starting and two messages lead to Refresh, which chooses between
 * claimable, running and waiting. OnUpdate then acts once every three seconds: it swaps progress
 * and time for a running event, or rewrites the countdown to the next one.
 */
#include "game/social/ui/chest/guild_chest_button.h"

#include <chrono>

#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/social/model/players/social_data_store.h"
#include "game/widgets/display/bars/notification_counter.h"
#include "game/widgets/parts.h"

namespace {

// The largest unit alone: "3 days left".
std::string TimerText(const std::string& textId, const GuildChestEvent& event) {
    // Units are cut off, not rounded: 3 days 5 hours are 4620 minutes, and 4620 / 1440 gives 3.
    // Exactly 24 hours are not more than 24 hours, so they read as 24 hours and not as 1 day.
    const std::int64_t minutes = std::chrono::floor<std::chrono::minutes>(event.GetEventTimer()).count();
    if (event.GetEventTimer() > std::chrono::hours(24))
        return QM::Text::GetFormatted(textId + "_DAYS", minutes / (24 * 60));
    if (minutes >= 60) return QM::Text::GetFormatted(textId + "_HOURS", minutes / 60);
    return QM::Text::GetFormatted(textId + "_MINS", minutes);
}

std::string TimeLeftText(const GuildChestEvent& event) {
    return TimerText("STR_SOCIAL_TIMELEFT", event);
}

std::string TimeUntilStart() {
    const GuildChestEventPtr& next = SocialDataStore::Instance()->GetUpcomingGuildChestEvent();
    return next ? TimerText("STR_SOCIAL_STARTSIN", *next) : QM::Text::Get("STR_SOCIAL_CHEST_STARTS_SOON");
}

}  // namespace

void GuildChestButton::Describe(engine::TypeBuilder<GuildChestButton>& type) {
    type.Class<engine::Component>("GuildChestButton");
    ENGINE_FIELDS(m_activeGroup, m_inActiveGroup, m_inactiveInfo, m_progressInfo, m_progressTimeRemaining,
                  m_progressBarFill);
}

void GuildChestButton::OnEnabled() {
    m_listening.To(Messages::OnGuildChestEventUpdated, this, &GuildChestButton::Refresh);
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &GuildChestButton::Refresh);
    Refresh();
}

void GuildChestButton::Refresh() {
    const auto store = SocialDataStore::Instance();
    const bool isClaimable = store->GetClaimableGuildChestEvent() != nullptr;
    // A claimable event goes before a running one: active stays null then, so the inactive group
    // appears and carries the call to claim.
    const GuildChestEventPtr active = isClaimable ? nullptr : store->GetActiveGuildChestEvent();
    // The three seconds begin anew, or OnUpdate might swap away a text that has only just been
    // set.
    m_textCycleTimer = c_textCycleTime;
    ShowPart(m_activeGroup, active != nullptr);
    ShowPart(m_inActiveGroup, !active);
    if (auto* const badge = GetComponent<UINotificationCounter>()) {
        badge->SetNotificationCounterDisplay(isClaimable ? 1 : 0);
        badge->SetCounterVisible(isClaimable);
    }
    if (active) return ShowActive(*active);
    m_inactiveInfo->SetText(isClaimable ? QM::Text::Get("STR_SOCIAL_CHEST_CLAIMNOW") : TimeUntilStart());
}

void GuildChestButton::ShowActive(const GuildChestEvent& event) {
    const GuildChestEvent::Progress progress = event.GetChestProgress();
    // Each refresh begins with the progress; the time is filled in but hidden until
    // SwapProgressAndTime brings it up.
    ShowPart(m_progressTimeRemaining, false);
    ShowPart(m_progressInfo, true);
    m_progressTimeRemaining->SetText(TimeLeftText(event));
    m_progressInfo->SetText(progress.levelsReached >= 1
                                ? QM::Text::GetFormatted("STR_SOCIAL_CHEST_LEVELN", progress.levelsReached)
                                : QM::Text::Get("STR_SOCIAL_CHEST_UNLOCKING"));
    m_progressBarFill->SetFillAmount(progress.percent);
}

void GuildChestButton::OnUpdate() {
    m_textCycleTimer -= engine::Clock::UnscaledDeltaTime();
    if (m_textCycleTimer > 0) return;
    m_textCycleTimer = c_textCycleTime;
    if (m_activeGroup->IsActive()) return SwapProgressAndTime();
    // While something can be claimed the call to claim must stay, and the countdown would
    // overwrite it.
    if (!SocialDataStore::Instance()->GetClaimableGuildChestEvent()) m_inactiveInfo->SetText(TimeUntilStart());
}

void GuildChestButton::SwapProgressAndTime() {
    // What is visible now decides what comes next: if the progress is on show, it is the time's
    // turn.
    const bool showsTime = m_progressInfo->sceneObject().IsActive();
    const GuildChestEventPtr& active = SocialDataStore::Instance()->GetActiveGuildChestEvent();
    // The time has aged while it was hidden, so it is written again just before it appears. If the
    // event has gone from the store meanwhile, the old text is kept.
    if (showsTime && active) m_progressTimeRemaining->SetText(TimeLeftText(*active));
    ShowPart(m_progressTimeRemaining, showsTime);
    ShowPart(m_progressInfo, !showsTime);
}
