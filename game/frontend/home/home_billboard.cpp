/*
 * Rotates the offers on the home screen. When home is shown the selector resets its index and
 * timer; on later updates, once each cycling billboard is ready, it picks what to show every
 * m_billboardCycleTime seconds. The priority billboard wins as long as it has content, otherwise
 * the next cycling one with content gets its turn. Each billboard slides itself in and out and
 * keeps in m_visible whether it stands, which the selector's choices build on.
 */
#include "game/frontend/home/home_billboard.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/frontend/home/home_place.h"
#include "game/meta/events/model/event_messages.h"
#include "game/meta/store/model/store_messages.h"
#include "game/online/providers/online_surroundings.h"
#include "game/player/model/player_messages.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"

namespace {

bool IsHome(const BaseScreen* screen) {
    return screen && RecoveredRewards::Get().IsHomeScreen(*screen);
}

}  // namespace

void HomeBillboard::Describe(engine::TypeBuilder<HomeBillboard>& type) {
    type.Class<engine::Component>("HomeBillboard");
    ENGINE_FIELDS(m_contentRoot, m_bannerTitleText, m_bannerTitleShadow, m_itemTitleText, m_itemTitleShadow, m_timer,
                  m_timerDescription, m_raycastTarget, m_button, m_animation);
    type.Operation("OnClicked", &HomeBillboard::OnClicked);
    type.Operation("OnSlideIn", &HomeBillboard::OnSlideIn);
    type.Operation("OnSlideOutFinish", &HomeBillboard::OnSlideOutFinish);
}

void HomeBillboard::OnEnabled() {
    m_listening.To(Messages::OnPlayerTierChangeInFrontEnd, this, &HomeBillboard::HandleTierChange);
    m_listening.To(Messages::OnTimedEventsRefreshed, this, &HomeBillboard::RefreshDataAndDisplay);
    m_listening.To(Messages::OnTimedEventsInvalidate, this, &HomeBillboard::RefreshDataAndDisplay);
    // Appearance and flag are reset before the refresh, so that it starts from a billboard that
    // counts as not shown.
    ClearAppearance();
    m_visible = false;
    RefreshDataAndDisplay();  // home may have stayed meanwhile: it slides in again
    // The handle is kept because the callback holds a bare this; OnDisabled must remove it, or the
    // timer could call a billboard that is gone.
    if (m_timer) m_timerFinished = m_timer->OnTimerFinished.Add([this] { RefreshDataAndDisplay(); });
}

void HomeBillboard::OnDisabled() {
    m_listening.Stop();
    if (m_timer) m_timer->OnTimerFinished.Remove(m_timerFinished);
}

bool HomeBillboard::IsReady() {
    // Once true it stays true: the stored flag is tested first, so HasFirstAnswer is no longer
    // asked.
    return m_isReady = m_isReady || HasFirstAnswer();
}

// --- In and out

void HomeBillboard::SlideIn() {
    // Without a clip that plays, the closing step is called directly, or the content would never
    // be switched on. With one, OnSlideIn is left to be called through the operation registered in
    // Describe.
    if (!m_animation || !m_animation->Play(c_slideInAnimation)) OnSlideIn();
}

void HomeBillboard::SlideOut(bool immediate) {
    const bool isPlaying = m_animation && m_animation->Play(c_slideOutAnimation);
    // An immediate exit starts the clip too but does not wait for it. Should OnSlideOutFinish then
    // be called again, it only sets the same hidden state.
    if (immediate || !isPlaying) OnSlideOutFinish();
}

void HomeBillboard::OnSlideIn() {
    ToggleContentVisible(true);
    m_visible = true;
}

void HomeBillboard::OnSlideOutFinish() {
    ToggleContentVisible(false);
    m_visible = false;
}

void HomeBillboard::ToggleContentVisible(bool contentVisible) {
    ShowPart(m_contentRoot, contentVisible);
    // Touch target and button go off with the content, so that a hidden billboard does not take
    // taps meant for what lies behind it.
    if (m_raycastTarget) m_raycastTarget->SetEnabled(contentVisible);
    if (m_button) m_button->SetEnabled(contentVisible);
}

// --- What every kind shows

void HomeBillboard::ShowBannerTitle(const std::string& text) {
    WriteLabel(m_bannerTitleText, text);
    // An empty title hides label and shadow alike, so no shadow is left standing alone.
    ShowPart(m_bannerTitleText, !text.empty());
    ShowPart(m_bannerTitleShadow, !text.empty());
}

void HomeBillboard::ShowItemTitle(const std::string& text) {
    WriteLabel(m_itemTitleText, text);
    ShowPart(m_itemTitleText, !text.empty());
    ShowPart(m_itemTitleShadow, !text.empty());
}

void HomeBillboard::CountDownTo(std::optional<QM::DateTime> end, const std::string& description) {
    ShowPart(m_timer, end.has_value());
    if (m_timer && end) m_timer->Start(*end);
    // Without an end a running countdown is stopped as well as hidden, so an earlier offer's timer
    // cannot finish and set off a refresh.
    if (m_timer && !end) m_timer->Stop();
    WriteLabel(m_timerDescription, description);
    // A description is shown only beside a countdown; without an end it stays hidden even if it
    // has text.
    ShowPart(m_timerDescription, end && !description.empty());
}

void HomeBillboard::ShowStore(const std::string& sectionId) {
    ScreenManager::Instance()->Show("StoreScreen", StoreScrollPayload{sectionId, -1}, StackInteraction::Replace);
}

// --- Which one is seen

void HomeBillboardSelector::Describe(engine::TypeBuilder<HomeBillboardSelector>& type) {
    type.Class<engine::Component>("HomeBillboardSelector");
    ENGINE_FIELDS(m_priorityBillboard, m_cyclableBillboards, m_billboardCycleTime);
}

void HomeBillboardSelector::OnCreated() {
    m_billboardSwapTimer = m_billboardCycleTime;
    Messaging::AddListener(Messages::OnScrnShowStart, this, &HomeBillboardSelector::OnScreenShown);
    Messaging::AddListener(Messages::OnScrnHideCompl, this, &HomeBillboardSelector::OnScreenHidden);
}

void HomeBillboardSelector::OnStarted() {
    const auto listenTo = [this](const engine::Ref<HomeBillboard>& billboard) {
        if (!billboard) return;
        // The callback holds a Ref and tests it, since a billboard may outlive the selector.
        billboard->OnRefreshRequired.Add([self = engine::Ref(this)] {
            if (self) self->OnBillboardStateChanged();
        });
    };
    listenTo(m_priorityBillboard);
    std::ranges::for_each(m_cyclableBillboards, listenTo);
    // Empty slots are tolerated by listenTo but not by the loops further down, which follow each
    // entry unchecked, so they are dropped here.
    std::erase(m_cyclableBillboards, nullptr);
}

void HomeBillboardSelector::OnScreenShown(BaseScreen* screen) {
    if (!IsHome(screen)) return;
    m_cycling = true;
    // An index of -1 lies before every billboard, so the cycle starts with the first that has
    // content. The zero timer falls below zero on the next counted update, so nothing waits a
    // whole cycle.
    m_currentActiveBillboardIndex = -1;
    m_billboardSwapTimer = 0;
}

void HomeBillboardSelector::OnScreenHidden(BaseScreen* screen) {
    if (!IsHome(screen)) return;
    m_cycling = false;
    ClearCyclingBillboards(true);
}

void HomeBillboardSelector::OnUpdate() {
    // Until all have answered the timer stands still, so the first choice is not made from half
    // the offers. An empty list counts as ready.
    if (!m_cycling || !std::ranges::all_of(m_cyclableBillboards, [](const auto& one) { return one->IsReady(); }))
        return;
    m_billboardSwapTimer -= engine::Clock::DeltaTime();
    if (m_billboardSwapTimer >= 0) return;
    m_billboardSwapTimer = m_billboardCycleTime;
    const float now = engine::Clock::SinceStart();
    // Room is kept for two cycles after the last success. With a cycle of 5 seconds and an offer
    // shown at 20, it lasts until 30: an empty check just after 25 still keeps it, the one just
    // after 30 gives it up.
    if (RefreshBillboards()) m_roomEnds = now + 2 * m_billboardCycleTime;
    // What stands below must not jump when the player comes back, nor before the next offer is there after one's end.
    if (auto* const place = GetComponent<HomePlace>()) place->KeepRoom(now < m_roomEnds);
}

bool HomeBillboardSelector::RefreshBillboards() {
    if (m_priorityBillboard && m_priorityBillboard->TryDisplayContent()) {
        if (m_priorityBillboard->Visible()) return true;
        // The others slide out with their animation before the priority one comes in, and they
        // stay out while it has content.
        ClearCyclingBillboards(false);
        m_priorityBillboard->SlideIn();
        return true;
    }
    if (m_priorityBillboard && m_priorityBillboard->Visible()) {
        m_priorityBillboard->SlideOut(false);
        // After the priority billboard has left, the cycle begins again from the first and not
        // where it was interrupted.
        m_currentActiveBillboardIndex = -1;
    }
    return ShowNextBillboard();
}

// Each is asked, so that all know what they would show. Without one after the present one it begins anew.
bool HomeBillboardSelector::ShowNextBillboard() {
    const int count = static_cast<int>(m_cyclableBillboards.size());
    int first = -1, next = -1;
    for (int index = 0; index < count; ++index) {
        if (!m_cyclableBillboards[static_cast<std::size_t>(index)]->TryDisplayContent()) continue;
        if (first == -1) first = index;
        // If 0 and 2 of three have content and 0 is current, first is 0 and next is 2. From 2
        // nothing later is found, so next falls back to 0.
        if (next == -1 && index > m_currentActiveBillboardIndex) next = index;
    }
    if (next == -1) next = first;
    for (int index = 0; index < count; ++index) {
        HomeBillboard& billboard = *m_cyclableBillboards[static_cast<std::size_t>(index)];
        if (index == next) {
            // A lone offer comes round as its own successor; as it is visible and current, it is
            // left standing and does not slide in again.
            if (!billboard.Visible() || index != m_currentActiveBillboardIndex) billboard.SlideIn();  // else half out
        } else if (billboard.Visible()) {
            billboard.SlideOut(false);
        } else {
            // Content is switched off even where the billboard does not count as visible, so none
            // can show beside the chosen one.
            billboard.ToggleContentVisible(false);
        }
    }
    // If nobody has content the old index stays, and the next search goes on from that place.
    if (next != -1) m_currentActiveBillboardIndex = next;
    return next != -1;
}

void HomeBillboardSelector::ClearCyclingBillboards(bool immediate) {
    // Only billboards that are visible slide out; the cycling ones that are not just have their
    // content switched off.
    if (m_priorityBillboard && m_priorityBillboard->Visible()) m_priorityBillboard->SlideOut(immediate);
    for (const engine::Ref<HomeBillboard>& billboard : m_cyclableBillboards)
        billboard->Visible() ? billboard->SlideOut(immediate) : billboard->ToggleContentVisible(false);
}
