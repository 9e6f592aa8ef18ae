#include "game/meta/quests/ui/progress/quest_progress_dropdown.h"

#include <algorithm>
#include <utility>

#include "game/core/messages/application_messages.h"
#include "game/core/messages/screen_messages.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/text/text.h"
#include "game/frontend/pages/messages.h"
#include "game/meta/chests/opening/opening_comet.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/ui/progress/goal_bar.h"
#include "game/ui/ui_surroundings.h"

namespace {

constexpr float c_begun = 0.001f;  // seconds: an animation that stands at its very start counts as over

}  // namespace

void QuestProgressDropdown::Describe(engine::TypeBuilder<QuestProgressDropdown>& type) {
    type.Class<AbstractDropdown>("QuestProgressDropdown");
    ENGINE_FIELDS(m_titleText, m_titleMaxWidth, m_currentScoreTweener, m_targetScoreText, m_progressBarTweener);
}

void QuestProgressDropdown::OnCreated() {
    AbstractDropdown::OnCreated();
    m_fullBarWidth = engine::RectTransform::Of(m_progressBarTweener->sceneObject())->GetRect().width;
    using Self = QuestProgressDropdown;
    m_listening.To(Messages::OnDailyQuestsReceived, this, &Self::OnDailyQuestsReceived);
    m_listening.To(Messages::OnShowAchievementProgress, this, &Self::OnAchievementProgressUpdated);
    m_listening.To(Messages::OnResultsDisplayOnHomeScreen, this, &Self::OnResultsDisplayOnHomeScreen);
    m_listening.To(Messages::OnShowHomeScreen, this, &Self::OnShowHomeScreen);
    m_listening.To(Messages::OnReloadGame, this, &Self::OnReloadGame);
}

// --- What has risen

void QuestProgressDropdown::OnDailyQuestsReceived(const std::vector<Quest>& quests) {
    if (m_currentDailyQuests) {
        for (const Quest& quest : quests) {
            const auto before = std::ranges::find_if(*m_currentDailyQuests, [&](const Quest& known) {
                return known == quest && known.currentScore < quest.currentScore;
            });
            if (before != m_currentDailyQuests->end()) m_pendingTransitions.push_back({*before, quest});
        }
    }
    m_currentDailyQuests = quests;
}

void QuestProgressDropdown::OnAchievementProgressUpdated(const Quest& oldAchievement, int newScore) {
    if (!std::exchange(m_cachedIsAnimating, true)) Messaging::Dispatch(Messages::OnQuestAnimStarted);
    QuestTransition rise{oldAchievement, oldAchievement};
    rise.newState.currentScore = newScore;
    m_pendingTransitions.push_back(std::move(rise));
}

// Home isn't there during a battle, and hasn't heard what began then.
void QuestProgressDropdown::OnShowHomeScreen() const {
    if (m_cachedIsAnimating) Messaging::Dispatch(Messages::OnQuestAnimStarted);
}

// The next quests may be another player's.
void QuestProgressDropdown::OnReloadGame() {
    m_currentDailyQuests.reset();
    m_pendingTransitions.clear();
    m_panelObject->SetActive(false);
    m_rewardsAreRevealed = false;
    EndNotice();
}

// --- Showing it

void QuestProgressDropdown::OnUpdate() {
    if (!m_panelObject->IsActive() && m_pendingTransitions.empty()) EndNotice();
    AbstractDropdown::OnUpdate();
    if (!m_pendingTransitions.empty() && !IsAnimatorPlaying() && MayDropDown()) DropDown();
}

void QuestProgressDropdown::EndNotice() {
    if (std::exchange(m_cachedIsAnimating, false)) Messaging::Dispatch(Messages::OnQuestAnimStopped);
}

// A learner knows no quests yet: what the training brings waits for its end.
bool QuestProgressDropdown::MayDropDown() const {
    return TutorialProgress::Get().IsLastSetComplete() && FrontEndPresence::Get().IsActive() &&
           UILoadingScreens::Get().AreFinished() && !m_rewardsAreRevealed && !QuestProgressReveals::AreDelayed() &&
           !OpeningComet::IsOpeningComet();
}

void QuestProgressDropdown::DropDown() {
    m_activeTransition = std::move(m_pendingTransitions.front());
    m_pendingTransitions.pop_front();
    const auto& [before, now] = m_activeTransition;
    m_panelObject->SetActive(false);  // the animation begins anew
    m_panelObject->SetActive(true);
    m_animator->SetBool("QuestComplete", now.IsComplete());
    m_animator->Advance(c_begun);

    m_titleText->SetText(now.LocalizedTitle());
    FitTitle();
    m_targetScoreText->SetText(QM::Format("/ {0}", now.targetScore));
    m_currentScoreTweener->StartValue = ShownScore(before.currentScore, before.targetScore);
    m_currentScoreTweener->EndValue = ShownScore(now.currentScore, now.targetScore);
    m_progressBarTweener->StartX = m_fullBarWidth * GoalFraction(before.currentScore, before.targetScore);
    m_progressBarTweener->EndX = m_fullBarWidth * GoalFraction(now.currentScore, now.targetScore);
    for (Tweener* const tweener :
         std::initializer_list<Tweener*>{m_currentScoreTweener.Get(), m_progressBarTweener.Get()}) {
        tweener->Reset();
        tweener->Play(ITweenable::Direction::Forward);
    }
}

void QuestProgressDropdown::FitTitle() const {
    engine::RectTransform& place = m_titleText->rectTransform();
    place.SetSize(engine::Axis::Horizontal, m_titleMaxWidth);
    m_titleText->LayOutNow();
    place.SetSize(engine::Axis::Horizontal, std::min(m_titleText->Layout().size.x + 1, m_titleMaxWidth));
}
