#include "game/meta/quests/ui/page/quests_ui.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "game/core/text/text.h"
#include "game/meta/quests/model/messages.h"
#include "game/meta/quests/model/quests/quest_claims.h"
#include "game/meta/quests/model/quests/quests_provider.h"
#include "game/meta/quests/ui/page/quests_screen.h"
#include "game/platform/model/deeplink_tooltip_assets.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/text/tag.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/parts.h"

namespace {

constexpr float c_pauseBetweenEntries = 0.1f;  // seconds

bool IsPageShown() {
    return ScreenManager::Instance() && ScreenManager::Instance()->IsScreenActive<QuestsScreen>();
}

template <class Visit>
void ForEachTweener(const std::vector<engine::Ref<engine::SceneObject>>& containers, Visit visit) {
    for (const auto& container : containers) {
        if (!container) continue;
        for (Tweener* const tweener : container->GetComponents<Tweener>()) visit(*tweener);
    }
}

}  // namespace

void QuestsUI::Describe(engine::TypeBuilder<QuestsUI>& type) {
    type.Class<engine::Component>("QuestsUI");
    ENGINE_FIELDS(m_loadIndicator, m_questContainerTemplate, m_questsResetTimer, m_questsResetTimerPanel, m_cometPanel,
                  m_cometStage, m_dailyQuestListParent, m_dailyQuestEntryTemplate, m_journeyQuestListParent,
                  m_journeyQuestEntryTemplate);
    ENGINE_FIELDS(m_journeyQuestSectionLockedPanel, m_journeyQuestSectionCompletedPanel,
                  m_journeyQuestSectionLockedText, m_journeyQuestTabButton);
    type.Operation("OnHelpButtonClicked", &QuestsUI::OnHelpButtonClicked);
}

// --- What it hears

void QuestsUI::OnCreated() {
    m_listening.To(Messages::OnDailyQuestsReceived, this, &QuestsUI::OnNewDailyQuestsReceived);
    m_listening.To(Messages::OnEnterQuestsScreen, this, &QuestsUI::OnEnterQuestsScreen);
    m_listening.To(Messages::OnLeaveQuestsScreen, this, &QuestsUI::OnLeaveQuestsScreen);
    m_listening.To(Messages::OnDailyQuestsRerollCountReceived, this, &QuestsUI::OnDailyQuestsRerollCountReceived);
    m_listening.To(Messages::OnDailyQuestsRerollTimeReceived, this, &QuestsUI::OnDailyQuestsRerollTimeReceived);
    m_questsResetTimer->OnTimerFinished.Add([this] {
        if (m_isEntered) OnRerollTimerExpire();
    });
    m_isEntered = IsPageShown();
    OnDailyQuestsRerollTimeReceived(QuestsProvider::Instance()->RerollTime());
}

void QuestsUI::OnEnabled() {
    const QuestsProvider& provider = *QuestsProvider::Instance();
    if (!provider.CurrentQuests().empty()) PopulateQuestList(provider.CurrentQuests());
    if (!provider.CurrentCycledCometDetail().cometType.empty())
        Messaging::Dispatch(Messages::OnDailyQuestsCometCycleReceived, provider.CurrentCycledCometDetail());
}

void QuestsUI::OnDisabled() {
    if (IsPageShown()) HideQuests();
}

bool QuestsUI::IsClaimRunning() const {
    return QuestClaimProvider::Instance()->IsBusy() ||
           std::ranges::any_of(m_allQuestEntryPanels, [](const auto& panel) { return panel->IsShowingClaim(); });
}

// While a claim runs, the panel that claims shows the change itself.
void QuestsUI::OnNewDailyQuestsReceived(const std::vector<Quest>& quests) {
    m_missedNewQuests = IsClaimRunning();
    if (m_missedNewQuests) return;
    PopulateQuestList(quests);
    // The running intro still walks the old entries.
    if (IsPageShown() && m_intro.IsDone()) ShowQuests();
}

void QuestsUI::OnUpdate() {
    if (m_missedNewQuests && !IsClaimRunning()) OnNewDailyQuestsReceived(QuestsProvider::Instance()->CurrentQuests());
}

void QuestsUI::OnEnterQuestsScreen() {
    m_isEntered = true;
    ShowWhatMoves();
    m_cometPanel->OnShowQuestsScreen();
    if (IsActiveAndEnabled()) PlayIntro();
    UpdateJourneyQuestSectionState();
}

void QuestsUI::OnLeaveQuestsScreen() {
    const std::vector<Quest>& quests = QuestsProvider::Instance()->CurrentQuests();
    if (!quests.empty()) PopulateQuestList(quests);
    HideQuests();
    for (const auto& panel : m_allQuestEntryPanels) panel->OnPanelDisabled();
    m_isEntered = false;
    ShowWhatMoves();
}

void QuestsUI::OnRerollTimerExpire() const {
    QuestsProvider::Instance()->ForceRequestDailyQuests();
    m_cometPanel->OnHideQuestsScreen();
}

void QuestsUI::OnDailyQuestsRerollCountReceived(int /*totalRerolls*/) {
    for (const auto& panel : m_allQuestEntryPanels) panel->SetButtonStates();
}

void QuestsUI::OnDailyQuestsRerollTimeReceived(std::int64_t rerollTime) {
    m_questsResetTimer->Start(QM::DateTime(std::chrono::milliseconds(rerollTime)));
    ShowWhatMoves();
}

// What goes on by itself rests while nobody sees it.
void QuestsUI::ShowWhatMoves() const {
    ShowPart(m_questsResetTimerPanel, m_isEntered && m_questsResetTimer->TimerIsRunningAndValid());
    ShowPart(m_cometStage, m_isEntered);
}

// --- The sections

void QuestsUI::SetActiveQuestSection(const std::string& questSection) {
    m_activeQuestSection = questSection;
    HideQuests();
    if (IsPageShown()) {
        const std::vector<Quest>& quests = QuestsProvider::Instance()->CurrentQuests();
        if (!quests.empty()) PopulateQuestList(quests);
        PlayIntro();
    }
    UpdateJourneyQuestSectionState();
}

void QuestsUI::PlayIntro() {
    StopRoutine(m_intro);
    m_intro = StartRoutine(Intro(m_activeQuestSection));
}

// Quests that come meanwhile are in sight at once.
engine::Routine QuestsUI::Intro(std::string section) const {
    const auto containers =
        section == QuestsScreen::c_journeyQuestPageName ? m_journeyQuestEntryContainers : m_dailyQuestEntryContainers;
    for (const auto& container : containers) {
        ForEachTweener({container}, [](Tweener& tweener) { tweener.Play(ITweenable::Direction::Forward); });
        co_await engine::Seconds{c_pauseBetweenEntries};
    }
}

void QuestsUI::HideQuests() const {
    for (const auto* const containers : {&m_dailyQuestEntryContainers, &m_journeyQuestEntryContainers})
        ForEachTweener(*containers, [](Tweener& tweener) { tweener.SkipReverse(); });
}

void QuestsUI::ShowQuests() const {
    for (const auto* const containers : {&m_dailyQuestEntryContainers, &m_journeyQuestEntryContainers})
        ForEachTweener(*containers, [](Tweener& tweener) { tweener.Skip(ITweenable::Direction::Forward); });
}

void QuestsUI::UpdateJourneyQuestSectionState() {
    const int nextLevel = QuestsProvider::Instance()->NextJourneyQuestLevel();
    const bool hasQuests = !m_journeyQuestEntryContainers.empty();
    const bool isLocked = !hasQuests && nextLevel > 0;  // -1: no answer has named a level yet
    const bool areAllDone = !hasQuests && nextLevel == 0;
    ShowPart(m_journeyQuestSectionLockedPanel, isLocked);
    ShowPart(m_journeyQuestSectionCompletedPanel, areAllDone);
    if (isLocked)
        WriteLabel(m_journeyQuestSectionLockedText,
                   QM::Text::GetFormatted("STR_QUESTS_JOURNEY_LOCKED_LEVEL", nextLevel));
    if (hasQuests) ShowPart(m_journeyQuestTabButton, true);
    if (!std::exchange(m_performedInitialJourneyCompleteCheck, true) && areAllDone)
        ShowPart(m_journeyQuestTabButton, false);
}

// --- The lists

std::vector<Quest> QuestsUI::ListedQuests(const std::vector<Quest>& quests) {
    std::vector<Quest> listed;
    std::ranges::copy_if(quests, std::back_inserter(listed), [](const Quest& quest) {
        return !quest.IsOverall() && !(quest.IsJourney() && quest.claimed);
    });
    const auto orderOf = [](const Quest& quest) {
        const bool isJourney = quest.IsJourney();
        return std::tuple(!isJourney, isJourney && !quest.IsReadyToClaim(), isJourney && quest.currentScore <= 0,
                          isJourney ? quest.questId : quest.slot);
    };
    std::ranges::stable_sort(listed, {}, orderOf);
    return listed;
}

void QuestsUI::PopulateQuestList(const std::vector<Quest>& quests) {
    ShowPart(m_loadIndicator, quests.empty());
    if (!quests.empty()) {
        const std::vector<Quest> listed = ListedQuests(quests);
        const auto shownId = [](const engine::Ref<DailyQuestPanel>& panel) { return panel->CurrentQuest().questId; };
        if (!std::ranges::equal(listed, m_allQuestEntryPanels, {}, &Quest::questId, shownId)) Rebuild(listed);
        for (std::size_t i = 0; i < listed.size(); ++i) {
            m_allQuestEntryPanels[i]->Initialise(m_cometPanel);
            m_allQuestEntryPanels[i]->RefreshContent(listed[i], true);
        }
    }
    UpdateJourneyQuestSectionState();
}

void QuestsUI::Rebuild(const std::vector<Quest>& listed) {
    for (auto* const containers : {&m_dailyQuestEntryContainers, &m_journeyQuestEntryContainers}) {
        for (const auto& container : std::exchange(*containers, {})) engine::Destroy(container.Get());
    }
    m_allQuestEntryPanels.clear();
    for (const Quest& quest : listed) {
        const bool isJourney = quest.IsJourney();
        engine::SceneObject& container = engine::Instantiate(
            *m_questContainerTemplate, (isJourney ? m_journeyQuestListParent : m_dailyQuestListParent).Get());
        (isJourney ? m_journeyQuestEntryContainers : m_dailyQuestEntryContainers).emplace_back(container);
        DailyQuestPanel& panel =
            engine::Instantiate(isJourney ? *m_journeyQuestEntryTemplate : *m_dailyQuestEntryTemplate, &container);
        engine::RectTransform& place = *engine::RectTransform::Of(panel.sceneObject());
        place.SetAnchorMin({0, 0});
        place.SetAnchorMax({1, 1});
        place.SetOffsetMin({});
        place.SetOffsetMax({});
        m_allQuestEntryPanels.emplace_back(panel);
    }
    if (!m_isEntered) HideQuests();
}

// --- Help

void QuestsUI::OnHelpButtonClicked() const {
    if (!CorvaneTooltip::Instance()) return;
    const UITag* const button = UITag::Find("JourneyQuestsHelpButton");
    CorvaneTooltip::Instance()->ShowStandardMode("STR_QUESTS_JOURNEY_QUESTS_TITLE", "STR_QUESTS_JOURNEY_QUESTS_INFO",
                                                 DeeplinkTooltipAssets::GetTooltipSpriteById("journey_quests"),
                                                 button ? engine::RectTransform::Of(button->sceneObject()) : nullptr);
}
