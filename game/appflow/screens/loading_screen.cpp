/*
 * Keeps the loading screens in a queue shared by the whole process and carries each one from
 * creation to removal. A screen appends itself in OnCreated; Dismiss takes the oldest out of the
 * queue at once, while the object lives on until OnUpdate has counted down, played its tweeners in
 * reverse and seen them stop. Code that asks how many screens are active therefore doesn't count
 * those still on their way out.
 */
#include "game/appflow/screens/loading_screen.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/core/messages/application_messages.h"
#include "game/core/services/match_dialogs.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/core/services/tutorial_progress.h"
#include "game/platform/privacy/compliance.h"
#include "game/social/presence/presence.h"
#include "game/ui/cameras/ui_camera.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/ui_surroundings.h"

namespace {

struct QueuedScreens {
    std::vector<engine::Ref<LoadingScreen>> s_loadingScreenQueue;
};

std::vector<engine::Ref<LoadingScreen>>& Queue() {
    return engine::ProcessState<QueuedScreens>().s_loadingScreenQueue;
}

}  // namespace

void LoadingScreen::Describe(engine::TypeBuilder<LoadingScreen>& type) {
    type.Class<engine::Component>("LoadingScreen");
    ENGINE_FIELDS(m_loadingTweeners, m_skipTweenIn, m_canvas);
}

int LoadingScreen::NumActiveScreens() {
    return static_cast<int>(Queue().size());
}

void LoadingScreen::Dismiss() {
    // Only the front screen goes; a newer one behind it stays and becomes the front.
    if (!Queue().empty()) Queue().front()->DismissScreen();
}

void LoadingScreen::DismissAndFadeOutLoadingScreen() {
    Dismiss();
    FadeInFromBlack();
    if (LoadingScreenGeneralPurpose::IsInstanceValid()) LoadingScreenGeneralPurpose::Instance()->Hide();
}

void LoadingScreen::FadeInFromBlack() {
    const engine::Ref<ScreenFade> fade = ScreenFade::Instance();
    if (fade && fade->IsFadedOut()) {
        fade->StartScreenFade(ScreenFade::Direction::In, ScreenFade::Style::FadeToBlack, c_fadeRate);
    }
}

bool LoadingScreen::CanContinueAfterLoading() {
    return Queue().size() == 1 && Queue().front()->CanContinue();
}

void LoadingScreen::DismissScreen() {
    std::erase(Queue(), this);
    // OnUpdate lowers this before testing it: 2 becomes 1 in the first update and 0 in the second,
    // which starts the tweeners in reverse.
    m_dismissCountdown = 2;
}

void LoadingScreen::OnCreated() {
    Queue().emplace_back(this);
    MatchInviteLocks::Add(*this);
    // The screen is already queued here, so an InitContent that calls NumActiveScreens counts
    // itself, and one that dismisses the screen finds it in the queue.
    InitContent();
    for (const engine::Ref<Tweener>& tweener : m_loadingTweeners) {
        tweener->Play(Tweener::Direction::Forward);
        if (m_skipTweenIn) tweener->Skip(Tweener::Direction::Forward);
    }
    PlaceCanvas();
    sceneObject().SetParent(nullptr);
    QM::PersistAcrossScenesManager::PersistAcrossScenes(sceneObject(), true);
    QM::Messaging::Dispatch(Messages::OnBattleLoadingScreenStart);
}

void LoadingScreen::OnUpdate() {
    PlaceCanvas();
    // The first test keeps an undismissed screen at 0; without it the countdown would run into
    // negative numbers.
    if (m_dismissCountdown > 0 && --m_dismissCountdown == 0) {
        for (const engine::Ref<Tweener>& tweener : m_loadingTweeners) tweener->PlayReverse();
        m_dismissed = true;
    }
    const auto moves = [](const engine::Ref<Tweener>& tweener) { return tweener->IsTweening(); };
    // Without any tweeners none_of is true, so such a screen is destroyed in the same update in
    // which its countdown ends.
    if (m_dismissed && std::ranges::none_of(m_loadingTweeners, moves)) engine::Destroy(&sceneObject());
}

void LoadingScreen::OnDestroyed() {
    LetGo();
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "ExitLoadingScreen");
}

void LoadingScreen::LetGo() {
    // Also covers a screen destroyed without having been dismissed, and sweeps out references that
    // have become empty, which would otherwise still count as active screens.
    std::erase_if(Queue(), [&](const engine::Ref<LoadingScreen>& queued) { return !queued || queued == this; });
    MatchInviteLocks::Remove(*this);
}

void LoadingScreen::PlaceCanvas() {
    if (!m_canvas->WorldCamera()) m_canvas->SetWorldCamera(UICamera::GetMainUICamera());
    const bool underDialog = MatchDialogs::Get().IsDialogActive() || UIConnectionLostPopup::Get().IsShown();
    const int order = underDialog ? c_orderInLayerIfDialogActive : c_orderInLayerDefault;
    if (m_canvas->SortingOrder() != order) m_canvas->SetSortingOrder(order);
}

void LoadingScreenBootSequence::Describe(engine::TypeBuilder<LoadingScreenBootSequence>& type) {
    type.Class<LoadingScreen>("LoadingScreenBootSequence");
    ENGINE_FIELDS(m_bootLogo);
}

void LoadingScreenBootSequence::InitContent() {
    // More than one means that another screen was queued before this one, so this one gives way.
    if (NumActiveScreens() > 1) DismissScreen();
}

void LoadingScreenBootSequence::OnUpdate() {
    LoadingScreen::OnUpdate();
    if (!m_bootLogo->IsActive() && Compliance::GDPRAccepted()) m_bootLogo->SetActive(true);
}
