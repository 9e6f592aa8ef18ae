/*
 * Rolls a long text upwards through a scroll view and starts again from below once it has run out.
 * The text is read from a text asset, its ids are replaced by localised words, and the result is
 * kept for later showings. Position is the content's anchored y: minus the parent's height is the
 * start, and it grows as the text rises. Process moves it on, unless OnDragScrollRect has noted a
 * recent touch by the player.
 */
#include "game/frontend/account/credits_screen.h"

#include <algorithm>

#include "engine/time/clock.h"
#include "game/core/text/text.h"
#include "game/social/presence/presence.h"
#include "game/ui/screens/screen_manager.h"

namespace {

constexpr double c_restBelowStart = 0.5, c_restElsewhere = 2.5;  // seconds
constexpr float c_mostBelowStart = 20;
constexpr std::string_view c_idPrefix = "STR_";
constexpr std::string_view c_idCharacters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_";

}  // namespace

void CreditsScreen::Describe(engine::TypeBuilder<CreditsScreen>& type) {
    type.Class<BaseScreen>("CreditsScreen");
    ENGINE_FIELDS(m_creditsContentTextFile, m_creditsText, m_contentTransform, m_scrollRect, m_autoScrollSpeed);
    type.Operation("OnDragScrollRect", &CreditsScreen::OnDragScrollRect);
    type.Operation("ForceRefreshCreditsText", &CreditsScreen::ForceRefreshCreditsText);
}

// Copies the text piece by piece, with done marking the end of what has been copied. "By STR_A,
// STR_" gives "By ", the text of STR_A, ", " and then STR_ unchanged, as a bare prefix names
// nothing.
std::string CreditsScreen::WithLocalisedIds(const std::string& text) {
    std::string localised;
    std::size_t done = 0;
    for (std::size_t start; (start = text.find(c_idPrefix, done)) != std::string::npos;) {
        // An id runs as far as its characters do, so letters directly behind it would count as
        // part of it. At the end of the text the search finds nothing, and min turns that into the
        // text's size.
        const std::size_t end = std::min(text.find_first_not_of(c_idCharacters, start), text.size());
        const std::string id = text.substr(start, end - start);
        localised += text.substr(done, start - done) + (id == c_idPrefix ? id : QM::Text::Get(id));
        done = end;
    }
    return localised + text.substr(done);
}

const std::string& CreditsScreen::GetCreditsText(bool forceReload) {
    // Text made earlier is reused even if the language has changed since; ForceRefreshCreditsText
    // makes it anew.
    if (forceReload || m_creditsTextContent.empty()) {
        m_creditsTextContent = WithLocalisedIds(m_creditsContentTextFile->text);
    }
    return m_creditsTextContent;
}

void CreditsScreen::OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnShowStarted(payload, stackInteraction);
    m_scrollRectParentHeight = m_contentTransform->ParentRect()->GetRect().height;
    m_creditsText->SetText(GetCreditsText(false));
    // Paired with the Remove in OnHideCompleted; the two have to stay together, or the lock would
    // outlast the screen.
    MatchInviteLocks::Add(*this);
    m_screenManager->StartRoutine(RewindNextFrame(this));  // this object may not be active yet
}

void CreditsScreen::OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) {
    BaseScreen::OnHideCompleted(payload, stackInteraction);
    MatchInviteLocks::Remove(*this);
}

// By then it has been laid out.
engine::Routine CreditsScreen::RewindNextFrame(engine::Ref<CreditsScreen> screen) {
    co_await engine::NextFrame{};
    // The screen may have been destroyed during the frame's wait.
    if (!screen) co_return;
    screen->m_scrollRectParentHeight = screen->m_contentTransform->ParentRect()->GetRect().height;
    screen->MoveTo(-screen->m_scrollRectParentHeight);
}

void CreditsScreen::OnDragScrollRect() {
    m_lastTimeDraggedTime = engine::Clock::SinceStartUnscaled();
}

// With a parent 600 high the start is -600. At speed 80 a step of 0.5 seconds adds 40, and past
// the content's own height the text jumps back to -600. Dragged downwards it stops at -620.
void CreditsScreen::Process(float timeStep) {
    const float start = -m_scrollRectParentHeight;
    float height = m_contentTransform->AnchoredPosition().y;
    const double rest = height < start ? c_restBelowStart : c_restElsewhere;
    // An empty time means that the text rolls by itself; a new drag sets it and begins the rest
    // afresh.
    if (m_lastTimeDraggedTime && engine::Clock::SinceStartUnscaled() - *m_lastTimeDraggedTime > rest) {
        m_lastTimeDraggedTime.reset();
    }
    if (!m_lastTimeDraggedTime) height += m_autoScrollSpeed * timeStep;
    if (height > m_contentTransform->GetRect().height) height = start;
    if (height < start - c_mostBelowStart) {
        height = start - c_mostBelowStart;
        // Otherwise the scroll view's remaining speed would go on pulling against the limit.
        m_scrollRect->SetVelocity({});
    }
    MoveTo(height);
}

void CreditsScreen::MoveTo(float height) {
    m_contentTransform->SetAnchoredPosition({m_contentTransform->AnchoredPosition().x, height});
}

void ScrollByHandEvent::Describe(engine::TypeBuilder<ScrollByHandEvent>& type) {
    type.Class<engine::Component>("ScrollByHandEvent");
    ENGINE_FIELDS(m_onMoved);
}
