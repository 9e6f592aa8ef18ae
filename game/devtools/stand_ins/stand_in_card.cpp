/*
 * Shows a question card and ends it with one call: Choose runs the chosen answer, and a card
 * destroyed otherwise runs gone from OnDestroyed. Open fills the card made from its template, and
 * CountDown lets OnUpdate swap the first answer when the time is over.
 */
#include "game/devtools/stand_ins/stand_in_card.h"

#include <cmath>
#include <utility>

#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"

void StandInCard::Describe(engine::TypeBuilder<StandInCard>& type) {
    type.Class<Component>("StandInCard");
    ENGINE_FIELDS(m_title, m_body, m_buttons);
    type.Operation("Choose", &StandInCard::Choose);
}

StandInCard& StandInCard::Open(const std::string& title, std::vector<Answer> answers, std::function<void()> gone,
                               const std::string& cardTemplate) {
    StandInCard& card = engine::Instantiate(*engine::Resources::Load<StandInCard>(cardTemplate));
    engine::Scenes::Persist(card.sceneObject());
    card.m_title->SetText(title);
    card.m_answers = std::move(answers);
    card.m_gone = std::move(gone);
    for (std::size_t i = 0; i < card.m_buttons.size(); ++i) {
        const bool isUsed = i < card.m_answers.size();
        card.m_buttons[i]->sceneObject().SetActive(isUsed);
        if (isUsed) card.m_buttons[i]->SetManualText(card.m_answers[i].text);
    }
    return card;
}

void StandInCard::CountDown(float seconds, Answer afterwards) {
    m_secondsLeft = seconds;
    m_body->sceneObject().SetActive(true);
    m_afterwards = std::move(afterwards);
    ShowSeconds();
}

void StandInCard::ShowSeconds() {
    // Rounded up: 2.3 seconds left show as 3, and 1 stays until the end.
    m_body->SetText(std::to_string(static_cast<int>(std::ceil(m_secondsLeft))));
}

void StandInCard::OnUpdate() {
    if (m_secondsLeft <= 0) return;
    m_secondsLeft -= engine::Clock::UnscaledDeltaTime();
    if (m_secondsLeft > 0) return ShowSeconds();
    m_body->SetText("");
    // Needs a card with at least one answer. It happens once per countdown, as OnUpdate returns
    // early from then on.
    m_answers.front() = std::exchange(m_afterwards, {});
    m_buttons.front()->SetManualText(m_answers.front().text);
}

void StandInCard::Choose(int answer) {
    // Cleared before Destroy, or OnDestroyed would report the card as gone too. The answer is
    // taken out and called last, since it must outlast the card.
    m_gone = nullptr;
    const Answer chosen = std::exchange(m_answers, {}).at(static_cast<std::size_t>(answer));
    engine::Destroy(&sceneObject());
    chosen.chosen();
}

void StandInCard::OnDestroyed() {
    if (const auto gone = std::exchange(m_gone, nullptr)) gone();
}
