/*
 * Draws a side's progress at the capture gate as a row of segments. The bar asks the game for the
 * threshold and the progress in every frame of play and sets each segment anew, so it keeps no
 * count of its own and needs no messages.
 */
#include "game/battleview/score/capture_bar.h"

#include "game/battleview/hud_parts.h"
#include "game/match/arena/arena.h"
#include "game/match/arena/capture_point.h"
#include "game/match/flow/game_manager.h"

void HUDCaptureBarSegment::Describe(engine::TypeBuilder<HUDCaptureBarSegment>& type) {
    type.Class<engine::Component>("HUDCaptureBarSegment");
    ENGINE_FIELDS(m_empty, m_filled);
}

void HUDCaptureBarSegment::SetState(State state) {
    // Hidden matches neither test, so both images go off.
    m_empty->SetEnabled(state == State::Empty);
    m_filled->SetEnabled(state == State::Filled);
}

const engine::EnumTable& EnumTableOf(HUDCaptureBar::Player) {
    // The numbers must follow the order of the Player enum.
    static constexpr engine::EnumMember members[] = {{"Local", 0}, {"Remote", 1}};
    static constexpr engine::EnumTable table{"Player", members};
    return table;
}

void HUDCaptureBar::Describe(engine::TypeBuilder<HUDCaptureBar>& type) {
    type.Class<engine::Component>("HUDCaptureBar");
    ENGINE_FIELDS(m_player, m_segments);
}

void HUDCaptureBar::OnUpdate() {
    if (!GameManager::Instance()->IsInGameplayState()) return;
    // Without capture points there is no gate, the threshold becomes 0, and every segment is
    // hidden.
    const CapturePoint* const gate =
        MatchConfig().m_capturePointsEnabled ? GameManager::Instance()->GetArena()->GetRiftdoorCapturePoint() : nullptr;
    const int threshold = gate ? gate->CaptureThreshold() : 0;
    const int count = gate ? gate->GetCurrentCaptureProgress(SidePlayer(m_player == Player::Local)->PlayerIdx()) : 0;
    using enum HUDCaptureBarSegment::State;
    // Segments from the threshold on are hidden, and the last ones before it are filled. With 6
    // segments, a threshold of 4 and a count of 1, segments 0 to 2 are empty, 3 is filled, and 4
    // and 5 are hidden.
    for (int i = 0; i < std::ssize(m_segments); ++i)
        m_segments[i]->SetState(i >= threshold ? Hidden : i >= threshold - count ? Filled : Empty);
}
