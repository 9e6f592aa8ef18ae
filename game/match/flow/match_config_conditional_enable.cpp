/*
 * Switches a scene object on or off by one boolean of the current match configuration. Evaluate
 * runs once at the start and again whenever OnMatchConfigChanged arrives, until the component is
 * destroyed. It reads the configuration from GameManager each time and keeps no copy.
 */
#include "game/match/flow/match_config_conditional_enable.h"

#include "engine/objects/scene_object.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"

const engine::EnumTable& EnumTableOf(MatchConfigConditionalEnable::Condition) {
    static constexpr engine::EnumMember members[] = {
        {"IsFtueMatch", 0},           {"CapturePointsEnabled", 1},        {"DeckEnabled", 2},
        {"GeneralAbilityEnabled", 3}, {"GeneralAbilityTimersEnabled", 4}, {"ScoreBarEnabled", 5}};
    static constexpr engine::EnumTable table{"MatchConfigConditionalEnable.Condition", members};
    return table;
}

void MatchConfigConditionalEnable::Describe(engine::TypeBuilder<MatchConfigConditionalEnable>& type) {
    type.Class<engine::Component>("MatchConfigConditionalEnable");
    ENGINE_FIELDS(m_condition, m_requiredState);
}

void MatchConfigConditionalEnable::OnStarted() {
    m_listening.To(Messages::OnMatchConfigChanged, this, &MatchConfigConditionalEnable::Evaluate);
    // The message tells only of changes, so the state at the start has to be applied directly.
    Evaluate();
}

void MatchConfigConditionalEnable::OnDestroyed() {
    m_listening.Stop();
}

void MatchConfigConditionalEnable::Evaluate() {
    // By the number of the condition.
    static constexpr bool MatchConfiguration::*flags[] = {&MatchConfiguration::m_isFtueMatch,
                                                          &MatchConfiguration::m_capturePointsEnabled,
                                                          &MatchConfiguration::m_deckEnabled,
                                                          &MatchConfiguration::m_generalAbilityEnabled,
                                                          &MatchConfiguration::m_generalAbilityTimersEnabled,
                                                          &MatchConfiguration::m_scoreBarEnabled};
    const auto condition = static_cast<std::size_t>(m_condition);
    // Six flags allow 0 to 5. A negative number turns into a huge one in the cast, so this one
    // test catches both ends and leaves the object as it was.
    if (condition >= std::size(flags)) return;
    sceneObject().SetActive(GameManager::Instance()->MatchConfig().*flags[condition] == m_requiredState);
}
