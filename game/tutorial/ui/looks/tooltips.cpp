/*
 * Shows one line of text and hides it again, each at a message that the subclass names. A request
 * sets the text and notes that it is said, and the tween then plays forward unless a tag needs the
 * place. OnUpdate plays the tween back and forth as such tags come and go, but only while a line
 * is said.
 */
#include "game/tutorial/ui/looks/tooltips.h"

#include <algorithm>
#include <utility>

#include "game/audio/emitters/audio_play_on_enable.h"
#include "game/core/text/text.h"
#include "game/tutorial/model/tutorial_messages.h"
#include "game/ui/text/tag.h"

void FTUE_TooltipBase::Describe(engine::TypeBuilder<FTUE_TooltipBase>& type) {
    type.Class<engine::Component>("FTUE_TooltipBase");
    ENGINE_FIELDS(m_rootTween, m_labelText, m_makesRoomFor);
}

void FTUE_TooltipBase::OnEnabled() {
    m_listening.To(ShowMessage(), this, &FTUE_TooltipBase::ShowTooltip);
    m_listening.To(HideMessage(), this, &FTUE_TooltipBase::HideTooltip);
}

void FTUE_TooltipBase::ShowTooltip(const std::string& stringID) {
    m_labelText->SetText(QM::Text::Get(stringID));
    m_isSaid = true;
    // The bubble may be there already, from the line before.
    if (auto* const sound = m_rootTween->GetComponent<AudioPlayOnEnable>()) sound->Reset();
    // While room is made the line is only noted, and OnUpdate brings it up once no tag is found.
    if (!m_makesRoom) Appear();
}
void FTUE_TooltipBase::HideTooltip() {
    m_isSaid = false;
    Disappear();
}

void FTUE_TooltipBase::OnUpdate() {
    const bool makesRoom = std::ranges::any_of(m_makesRoomFor, &UITag::Find);
    // The exchange stands first so that the state stays current even while nothing is said.
    if (std::exchange(m_makesRoom, makesRoom) == makesRoom || !m_isSaid) return;
    makesRoom ? Disappear() : Appear();
}

void FTUE_TooltipBase::Appear() {
    // A tween at rest at 1 is left alone; one under way may be running back, so it is turned
    // forward whatever its value.
    if (m_rootTween->IsTweening() || m_rootTween->GetTweenValue() != 1)
        m_rootTween->Play(ITweenable::Direction::Forward);
}
void FTUE_TooltipBase::Disappear() {
    if (m_rootTween->IsTweening() || m_rootTween->GetTweenValue() != 0) m_rootTween->PlayReverse();
}

void FTUE_Tooltip::Describe(engine::TypeBuilder<FTUE_Tooltip>& type) {
    type.Class<FTUE_TooltipBase>("FTUE_Tooltip");
}
const QM::Message<std::string>& FTUE_Tooltip::ShowMessage() const {
    return Messages::OnFTUE_ShowTooltip;
}
const QM::Message<>& FTUE_Tooltip::HideMessage() const {
    return Messages::OnFTUE_HideTooltip;
}

void FTUE_Tooltip_Large::Describe(engine::TypeBuilder<FTUE_Tooltip_Large>& type) {
    type.Class<FTUE_TooltipBase>("FTUE_Tooltip_Large");
}
const QM::Message<std::string>& FTUE_Tooltip_Large::ShowMessage() const {
    return Messages::OnFTUE_ShowTooltip_Large;
}
const QM::Message<>& FTUE_Tooltip_Large::HideMessage() const {
    return Messages::OnFTUE_HideTooltip_Large;
}
