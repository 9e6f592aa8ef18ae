#include "game/meta/quests/ui/progress/choosable_quest_reward.h"

#include "game/widgets/parts.h"

void ChoosableQuestReward::Describe(engine::TypeBuilder<ChoosableQuestReward>& type) {
    type.Class<engine::Component>("ChoosableQuestReward");
    ENGINE_FIELDS(m_unitContent, m_cardCountRoot, m_mysteryOverlay, m_pulseTweener, m_animator);
}

void ChoosableQuestReward::TogglePulseTweener(bool enabled) {
    if (!m_pulseTweener) return;
    enabled ? m_pulseTweener->Play(ITweenable::Direction::Forward) : m_pulseTweener->Reset();
}

void ChoosableQuestReward::Run(std::string_view trigger) {
    if (!m_animator) return;
    for (const char* other : {"Claim", "Dim", "Reset"}) m_animator->ResetTrigger(other);
    m_animator->SetTrigger(trigger);
}

void ChoosableQuestReward::ShowUnit(const std::string& unitID, int count) {
    ResetAnims();
    ShowPart(m_cardCountRoot, true);
    m_unitContent->Init(unitID, count, ContentInfoUnit::NumberFormat::NumberOnly, ContentInfoWidget::XFormat::JustX,
                        ContentInfoUnit::SubtitleMode::NoSubtitle);
    if (m_unitContent->CardView()) m_unitContent->CardView()->sceneObject().SetActive(true);
    ShowPart(m_mysteryOverlay, false);
}

void ChoosableQuestReward::ShowMystery() {
    ShowPart(m_cardCountRoot, false);
    if (m_unitContent->CardView()) m_unitContent->CardView()->sceneObject().SetActive(false);
    ShowPart(m_mysteryOverlay, true);
}
