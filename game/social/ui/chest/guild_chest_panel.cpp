/*
 * Runs the page of the guild's event. Refresh hides all the state panels, asks SocialDataStore for
 * a claimable, then a running, then a coming event, and shows the first it finds. The event it
 * keeps in m_currentEvent or m_nextEvent feeds RefreshTime, which OnUpdate calls on each frame,
 * along with the movement of the bar. AttemptClaimChest starts the claim and marks the event in
 * the store once the answer brings data.
 */
#include "game/social/ui/chest/guild_chest_panel.h"

#include <algorithm>
#include <cmath>

#include "engine/device/device.h"
#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/meta/chests/model/claims/gacha_manager.h"
#include "game/social/model/players/social_data_store.h"
#include "game/widgets/parts.h"

namespace {

// Slightly above 4 / 3 = 1.3333, so that a screen of 1024 x 768 falls below it, while 1920 x 1080
// with 1.78 lies well above.
constexpr float c_widerThan43 = 1.3433334f;
// The share of the remaining way covered per second: a frame of 0.1 seconds covers 0.4 of it, and
// one of 0.25 seconds or more arrives at once.
constexpr float c_barSpeed = 4;
constexpr float c_snapsWithin = 0.001f;  // or it would move for ever

std::string GetDaysMinutesHoursString(std::chrono::minutes span) {
    const std::int64_t minutes = span.count();
    // For 1565 minutes this gives 1 day and 26 % 24 = 2 hours, with 1565 % 60 = 5 minutes left
    // over.
    const std::int64_t days = minutes / (24 * 60), hours = minutes / 60 % 24;
    // Days are tested first, since after whole days the hours can be 0 as well, and the days must
    // not get lost then.
    if (days >= 1) return QM::Text::GetFormatted("STR_SOCIAL_TIME_DHM", days, hours, minutes % 60);
    if (hours < 1) return QM::Text::GetFormatted("STR_SOCIAL_TIME_M", minutes % 60);
    return QM::Text::GetFormatted("STR_SOCIAL_TIME_HM", hours, minutes % 60);
}

}  // namespace

void GuildChestPanel::Describe(engine::TypeBuilder<GuildChestPanel>& type) {
    type.Class<UIPanel>("GuildChestPanel");
    ENGINE_FIELDS(m_progressPanelInactive, m_progressPanelActive, m_progressPanelClaimable, m_noContributionWarning,
                  m_hideIf43, m_chest2DDisplay, m_chestContentsPanel, m_timeUntilNextEvent, m_timeRemaining,
                  m_progressTowards, m_progressCount, m_barFill);
    type.Operation("AttemptClaimChest", &GuildChestPanel::AttemptClaimChest);
}

void GuildChestPanel::OnEnabled() {
    m_listening.To(Messages::OnGuildChestEventUpdated, this, &GuildChestPanel::Refresh);
    m_listening.To(Messages::OnPlayerGuildStateChanged, this, &GuildChestPanel::Refresh);
    m_claimingChest = false;
    // The bar grows from empty whenever the page is opened.
    m_progressBarPercentage = 0;
    // Until OnStarted has run only the listening is set up; the first filling of the page is left
    // to it.
    if (m_started) Refresh();
}

void GuildChestPanel::OnStarted() {
    m_started = true;
    Refresh();
}

// --- Which of three states it is in

void GuildChestPanel::Refresh() {
    const auto store = SocialDataStore::Instance();
    for (const auto& part :
         {m_progressPanelInactive, m_progressPanelActive, m_progressPanelClaimable, m_noContributionWarning})
        ShowPart(part, false);
    // RefreshTime picks its event from these two, so what an earlier state left there must go
    // before the new state is chosen.
    m_nextEvent = m_currentEvent = nullptr;
    // Without this a new event with the same number of minutes left would count as already shown,
    // and its text would not be written.
    m_shownTime.reset();
    if (const GuildChestEventPtr claimable = store->GetClaimableGuildChestEvent()) return ShowClaimable(claimable);
    m_currentEvent = store->GetActiveGuildChestEvent();
    if (m_currentEvent) return ShowCurrent();
    m_nextEvent = store->GetUpcomingGuildChestEvent();
    ShowNext();
}

// Neither event is set in this state, so RefreshTime has nothing to count down.
void GuildChestPanel::ShowClaimable(const GuildChestEventPtr& event) {
    m_chestContentsPanel->Refresh(event, event->GetChestLevel(), true, false);
    ShowPart(m_progressPanelClaimable, true);
}

void GuildChestPanel::ShowCurrent() {
    const int level = m_currentEvent->GetChestLevel();
    // Only a reached level can be withheld for want of a contribution. At level 0 there is no
    // warning, and the contents panel shows the first level as locked anyway.
    const bool isLocked =
        level >= 1 && !SocialDataStore::Instance()->HasPlayerContributedToChest(m_currentEvent->ChestIdx());
    ShowPart(m_noContributionWarning, isLocked);
    m_chestContentsPanel->Refresh(m_currentEvent, level, false, isLocked);
    ShowPart(m_progressPanelActive, true);
    RefreshTime();
    RefreshProgressBar();
}

// m_nextEvent may be null here: the contents panel then hides its rewards and arrows, and a fixed
// text takes the place of the countdown, which RefreshTime leaves alone.
void GuildChestPanel::ShowNext() {
    m_chestContentsPanel->Refresh(m_nextEvent, 0, false, true);
    ShowPart(m_progressPanelInactive, true);
    if (!m_nextEvent) m_timeUntilNextEvent->SetText(QM::Text::Get("STR_SOCIAL_CHEST_TIMEUNTILNEXT_UNKNOWN"));
    RefreshTime();
    m_chest2DDisplay->Refresh(0, true);
}

// --- What moves

void GuildChestPanel::OnUpdate() {
    RefreshTime();
    const engine::Device& device = engine::Device::Current();
    // Measured on every frame, so the part follows when the size of the screen changes.
    ShowPart(m_hideIf43,
             static_cast<float>(device.screenWidth) / static_cast<float>(device.screenHeight) >= c_widerThan43);
    if (m_progressPanelActive->IsActiveInHierarchy()) AnimateProgressBar(engine::Clock::DeltaTime());
}

void GuildChestPanel::RefreshTime() {
    const GuildChestEventPtr& event = m_currentEvent ? m_currentEvent : m_nextEvent;
    if (!event) return;
    const auto time = std::chrono::floor<std::chrono::minutes>(event->GetEventTimer());
    // The timer is read on each frame, but the text is built only when the whole minute differs
    // from the one on show.
    if (m_shownTime == time) return;
    m_shownTime = time;
    const std::string text = GetDaysMinutesHoursString(time);
    if (!m_currentEvent) return m_timeUntilNextEvent->SetText(text);
    m_timeRemaining->SetText(QM::Text::GetFormatted("STR_SOCIAL_CHEST_TIMEREMAINING", text));
}

void GuildChestPanel::RefreshProgressBar() {
    const GuildChestEvent::Progress progress = m_currentEvent->GetChestProgress();
    // At the last level there is no next one to name and no points to count, so both texts change.
    // Below it the text names the level being filled: with 2 reached, that is 3.
    const bool isFull = progress.levelsReached == m_currentEvent->MaxLevel();
    m_progressBarTargetPercentage = progress.percent;
    // A step of no time moves nothing forward, but draws the bar at once and drops it to empty if
    // the new target lies below it.
    AnimateProgressBar(0);
    m_progressTowards->SetText(isFull
                                   ? QM::Text::Get("STR_SOCIAL_CHEST_MAXLEVEL")
                                   : QM::Text::GetFormatted("STR_SOCIAL_CHEST_PROGRESS", progress.levelsReached + 1));
    m_progressCount->SetText(isFull ? std::string()
                                    : QM::Format("{0} / {1}", progress.levelPoints, progress.levelTotal));
}

void GuildChestPanel::AnimateProgressBar(float deltaTime) {
    float& shown = m_progressBarPercentage;
    const float target = m_progressBarTargetPercentage, share = std::min(deltaTime * c_barSpeed, 1.0f);
    // A target below the shown value means that a new level has begun: from 0.9 to 0.2 the bar
    // restarts at 0 instead of running backwards. Otherwise it covers a share of the way: from 0
    // to 0.6 with a share of 0.4 gives 0.24, then 0.384.
    shown = shown > target ? 0 : std::lerp(shown, target, share);
    if (target - shown < c_snapsWithin) shown = target;
    m_barFill->SetEnabled(shown > 0);
    if (shown <= 0) return;
    engine::RectTransform& bar = m_barFill->rectTransform();
    // The width is a part of the parent's, measured anew each time, so the bar fits whatever size
    // the layout gives its track.
    const auto* const track = engine::RectTransform::Of(*bar.sceneObject().Parent());
    bar.SetSizeDelta({track->GetRect().width * shown, bar.SizeDelta().y});
}

// --- Claiming

// The claim lasts longer than the page: whoever has left it finds the comet opened and marked.
void GuildChestPanel::AttemptClaimChest() {
    const GuildChestEventPtr event = SocialDataStore::Instance()->GetClaimableGuildChestEvent();
    // A second tap during a running claim ends here, so it does not send another.
    if (m_claimingChest || !event) return;
    const auto onAnswer = [panel = engine::Ref(this), idx = event->ChestIdx()](bool gotData) {
        // The lambda keeps the index and asks for the store again, so this works without the
        // panel. Only the flag below needs the panel, which is therefore tested first.
        if (gotData) SocialDataStore::Instance()->MarkGuildChestAsClaimed(idx);
        if (panel) panel->m_claimingChest = false;
    };
    // The result becomes the flag: if no claim was started, the button can be tapped again at
    // once.
    m_claimingChest = GachaManager::Instance()->ClaimAndOpen(GachaClaimType::GuildChest, NORMAL_CLAIM, onAnswer);
}
