/*
 * Slides a panel about the selected card in and out by scrubbing a timeline, and swaps its
 * contents at the hidden end. Show records a request and a flag, and OnUpdate uses up the flag,
 * moves m_tweenValue between 0 and 1, and calls Display when the value is 0. Once out with nothing
 * pending, the panel switches its object off, and Show switches it on again.
 */
#include "game/battleview/hand/placement_unit_info.h"

#include <algorithm>
#include <utility>

#include "engine/time/clock.h"
#include "game/battleview/hud_parts.h"
#include "game/core/text/text.h"
#include "game/player/catalogue/unit_definition.h"

void HUDPlacementUnitInfo::Describe(engine::TypeBuilder<HUDPlacementUnitInfo>& type) {
    type.Class<engine::Component>("HUDPlacementUnitInfo");
    ENGINE_FIELDS(m_unitName, m_unitLevel, m_levelQualityRoot, m_playableDirector, m_tweenRate, m_card);
}

void HUDPlacementUnitInfo::OnCreated() {
    Scrub(*m_playableDirector, 0);
    // Show may be what first wakes the object. It stores its request before SetActive(true), so
    // this check keeps the panel from hiding itself again.
    if (!m_requested) sceneObject().SetActive(false);
}

void HUDPlacementUnitInfo::Show(const PlayerDeck::CardSlot* card) {
    if (!card || !card->GetUnitDefinition()) {
        m_currentlyDisplayedAction = nullptr;
        return;
    }
    m_show = true;
    if (m_currentlyDisplayedAction == card->CurrentAction()) return;
    const UnitDefinition& unit = *card->GetUnitDefinition();
    const bool isAbility = card->IsHeroAbility();
    m_requested = Request{card->CurrentAction(), unit.UnitId(), isAbility ? unit.AbilityName() : unit.UnitName(),
                          isAbility, card->Level()};
    m_displayTime = c_minDisplayTime;
    sceneObject().SetActive(true);
}

void HUDPlacementUnitInfo::OnUpdate() {
    m_displayTime = std::max(0.0f, m_displayTime - engine::Clock::UnscaledDeltaTime());
    if (m_requested && m_tweenValue <= 0) Display(*std::exchange(m_requested, std::nullopt));

    const bool asked = std::exchange(m_show, false);
    // A pending request for another action drives the panel out, although a card is asked for, so
    // that Display gets its turn at 0. With none pending, the minimum time holds the panel in
    // after a short selection.
    const bool comesIn =
        m_requested ? asked && m_requested->action == m_currentlyDisplayedAction : asked || m_displayTime > 0;
    // At a rate of 6 a full slide takes a sixth of a second, in unscaled time.
    const float value =
        Clamp01(m_tweenValue + engine::Clock::UnscaledDeltaTime() * (comesIn ? m_tweenRate : -m_tweenRate));
    if (std::exchange(m_tweenValue, value) != value) Scrub(*m_playableDirector, value);
    if (value <= 0 && !comesIn && !m_requested) sceneObject().SetActive(false);
}

void HUDPlacementUnitInfo::Display(const Request& request) {
    m_currentlyDisplayedAction = request.action;
    m_card->ShowUnit(request.unitId);
    m_card->SetAbilityMode(request.isAbility, true);
    m_unitName->SetText(request.name);
    m_levelQualityRoot->SetActive(!request.isAbility);
    m_unitLevel->SetText(QM::Text::GetFormatted("STR_PLACEMENTUNITINFO_LEVEL_SHORT", request.level));
}
