/*
 * Switches between the views of the battle button as the matchmaking state changes, and passes its
 * presses on to the matchmaking manager. Each state message stops the running routine; a visible
 * panel starts another, which may wait before it changes the view, while a hidden one only
 * remembers the state for OnEnabled to play again. The delays, the search time and the label's
 * animation all go by that remembered state. Whether the button is on at all is a switch outside
 * the panel, read each frame.
 */
#include "game/online/screens/matchmaking_panel.h"

#include <cmath>

#include "engine/base/process_state.h"
#include "engine/shown/materials/material.h"
#include "engine/time/clock.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/text/text.h"
#include "game/match/flow/game_manager.h"
#include "game/online/session/game_server_backend.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/text/ui_text.h"

namespace {

// Kept for the process and not in a panel, so that the static SetPanelEnabled needs no instance; a
// panel follows at its next update.
struct BattleButtonSwitch {
    bool isOn = true;
};

}  // namespace

void UIPanel_Matchmaking::Describe(engine::TypeBuilder<UIPanel_Matchmaking>& type) {
    using Self = UIPanel_Matchmaking;
    type.Class<engine::Component>("UIPanel_Matchmaking");
    ENGINE_FIELDS(m_entirePanel, m_idlePanel, m_searchingPanel, m_connectingPanel, m_cancelingPanel, m_disabledPanel,
                  m_disabledButtonImage, m_disabledButtonBattlePointsIcon, m_searchingLabel);
    type.Operation("FindRankedMatch", &Self::FindRankedMatch);
    type.Operation("CancelSearch", &Self::CancelSearch);
}

void UIPanel_Matchmaking::SetPanelEnabled(bool enabled) {
    engine::ProcessState<BattleButtonSwitch>().isOn = enabled;
}

void UIPanel_Matchmaking::FindRankedMatch() {
    MatchmakingManager& matchmaking = *MatchmakingManager::Instance();
    matchmaking.BeginMatch(LockstepManager::Mode::Multiplayer, MatchmakingManager::MatchEntryPoint::RemotePvp);
    AudioDirector* const director = AudioDirector::Instance();
    // The state is read again after BeginMatch, so the sound is left out when the call hasn't led
    // to a search.
    if (director && MatchmakingManager::IsSearching(matchmaking.State())) director->PlayMatchmakingSearchAudio();
}

void UIPanel_Matchmaking::CancelSearch() {
    MatchmakingManager::Instance()->CancelFindMatch();
    if (AudioDirector* const director = AudioDirector::Instance()) director->PlayMatchmakingCancelAudio();
}

void UIPanel_Matchmaking::OnCreated() {
    Messaging::AddListener(Messages::OnMatchmakingStateUpdate, this, &UIPanel_Matchmaking::OnMatchmakingStateUpdate);
    Messaging::AddListener(Messages::OnLogout, this, &UIPanel_Matchmaking::OnLogout);
    if (!m_disabledButtonImage) return;
    engine::Material& grey = m_disabledButtonImage->OwnMaterial();
    grey.SetFloat("_Saturation", 0);
    // The icon shares the button image's own material, so the one saturation of 0 greys both.
    if (m_disabledButtonBattlePointsIcon) m_disabledButtonBattlePointsIcon->SetMaterial(&grey);
}

void UIPanel_Matchmaking::OnEnabled() {
    // A cancellation under way when the panel was hidden counts as over: with Idle as the previous
    // state, UpdateState skips its 0.75 seconds and shows the button at once.
    if (m_previousMatchmakingState == MatchmakingState::Cancelling) m_previousMatchmakingState = MatchmakingState::Idle;
    OnMatchmakingStateUpdate(m_previousMatchmakingState);
}

void UIPanel_Matchmaking::OnMatchmakingStateUpdate(MatchmakingState newState) {
    // A routine still waiting would otherwise wake later and put an outdated view over the new
    // one.
    engine::Routines::Stop(m_updateStateRoutine);
    // Also while it is hidden, or nobody would give the block back.
    if (newState == MatchmakingState::Idle) PointerInputModule_QM::SetBlockAllInput(false, this);
    if (sceneObject().IsActiveInHierarchy()) {
        m_updateStateRoutine = StartRoutine(UpdateState(newState));
    } else {
        m_previousMatchmakingState = newState;
    }
}

engine::Routine UIPanel_Matchmaking::UpdateState(MatchmakingState newState) {
    const MatchmakingState previous = m_previousMatchmakingState;
    if (newState == MatchmakingState::Idle && previous == MatchmakingState::Cancelling) {
        co_await engine::RealSeconds{c_enterBattlePanelDelayValue};
    }
    if (newState == MatchmakingState::Connecting) PointerInputModule_QM::SetBlockAllInput(true, this);
    // Only entering a search resets the time; going from one searching state to another keeps it
    // running.
    if (MatchmakingManager::IsSearching(newState) && !MatchmakingManager::IsSearching(previous)) m_timeSearching = 0;
    // Stored after the first wait: if a new message cuts that short, Cancelling is still the
    // previous state for the next routine.
    m_previousMatchmakingState = newState;

    // A lost relay is searched for again at once, and the button shall not flash in between.
    const bool isRanked = GameManager::Instance()->MatchConfig().m_type != MatchConfiguration::MatchType::Unranked;
    if (newState == MatchmakingState::Idle && previous == MatchmakingState::Connected && isRanked) {
        co_await engine::NextFrame{};
    }
    ShowViewOf(newState);
}

void UIPanel_Matchmaking::ShowViewOf(MatchmakingState state) {
    m_idlePanel->SetActive(state == MatchmakingState::Idle);
    m_searchingPanel->SetActive(MatchmakingManager::IsSearching(state));
    m_connectingPanel->SetActive(state == MatchmakingState::Connecting || state == MatchmakingState::Connected);
    m_cancelingPanel->SetActive(state == MatchmakingState::Cancelling);
}

void UIPanel_Matchmaking::OnUpdate() {
    const bool isOn = engine::ProcessState<BattleButtonSwitch>().isOn;
    m_entirePanel->SetActive(isOn);
    if (m_disabledPanel) m_disabledPanel->SetActive(!isOn);
    if (m_searchingLabel && MatchmakingManager::IsSearching(m_previousMatchmakingState)) AnimateSearchingLabel();
}

// One, two, three dots: those that are hidden hold the width.
void UIPanel_Matchmaking::AnimateSearchingLabel() {
    constexpr float c_longSearch = 5;  // seconds
    m_timeSearching += engine::Clock::UnscaledDeltaTime();
    std::string text = QM::Text::Get(m_timeSearching > c_longSearch ? "STR_MATCH_SEARCHING3" : "STR_MATCH_SEARCHING2");
    // The insertion below counts back from the end, which fits only a text that closes with three
    // separate dots.
    if (!text.ends_with("...")) return;
    // The remainder runs from 0 to just under 3 and is cut to 0, 1 or 2, one step per half second.
    // At 0.7 seconds 1.4 becomes 1, so one dot is hidden: the tag goes in before the last
    // character, which is then drawn fully transparent.
    const std::size_t hiddenDots = 2 - static_cast<std::size_t>(std::fmod(2 * engine::Clock::SinceStartUnscaled(), 3));
    if (hiddenDots > 0) text.insert(text.size() - hiddenDots, "<color=#00000000>");
    m_searchingLabel->SetText(text);
}
