#include "game/widgets/navigation/carousel_overlay.h"

#include <cmath>
#include <utility>

#include "engine/base/approximately.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/ui/input/pointer_input_module.h"
#include "game/ui/screens/base_screen.h"
#include "game/widgets/widget_surroundings.h"

namespace {

// Below 0 when there is no current screen, or it is no page.
int IndexOfCurrentScreen() {
    const BaseScreen* const current = ScreenManager::Instance() ? ScreenManager::Instance()->CurrentScreen() : nullptr;
    return current ? CarouselPages::Get().GetIndex(&current->Type()) : -1;
}

}  // namespace

void CarouselOverlay::Describe(engine::TypeBuilder<CarouselOverlay>& type) {
    type.Class<BaseOverlay>("CarouselOverlay");
    ENGINE_FIELDS(m_scrollListIndex, m_screenScroller);
}

void CarouselOverlay::Init() {
    m_normalizedPositionLastFrame = m_screenScroller->PagePosition();
    m_movementProcessedInThisFrame = false;
    m_initialized = true;
}

// --- Requests

bool CarouselOverlay::GotoScreenOfType(ScreenType carouselScreenType, const ScreenPayload& payload, bool immediate) {
    m_request.reset();
    const int index = CarouselPages::Get().GetIndex(carouselScreenType);
    if (index < 0) return false;
    if (immediate) {
        SkipToIndex(index);
    } else if (m_screenScroller->PagePosition() != static_cast<float>(index) || CurrentPageIndex() != index) {
        m_request = Request{index, payload};
        m_screenScroller->GoToPage(index);
    } else if (!payload.IsEmpty() && IndexOfCurrentScreen() == index) {
        // A link to another place on the page that is there already.
        CarouselPages::Get().GetScreen(index)->OnShowStarted(payload, StackInteraction::Replace);
    }
    return true;
}

void CarouselOverlay::SkipToIndex(int index) {
    m_screenScroller->GoToPage(index, true);
    m_normalizedPositionLastFrame = m_screenScroller->PagePosition();
    m_movementProcessedInThisFrame = true;
    m_request.reset();
    AbandonTransition();
    if (ScreenManager::Instance()) ScreenManager::Instance()->SetActiveTransition(nullptr);
}

// --- Following the scroller

void CarouselOverlay::OnUpdate() {
    BaseOverlay::OnUpdate();
    if (IsActiveAndEnabled()) ProcessMovement();
}

void CarouselOverlay::ProcessMovement() {
    if (!m_initialized || std::exchange(m_movementProcessedInThisFrame, true) || WaitsForOtherScreens()) return;
    const float position = m_screenScroller->PagePosition(), last = m_normalizedPositionLastFrame;
    // A drag counts as standing still: what follows is measured from where it began.
    if (m_screenScroller->IsPointerDown() || engine::Approximately(position, last)) {
        if (m_wasMoving) OnScreenSettled();
        return;
    }
    if (!std::exchange(m_wasMoving, true)) SetBlockInput(true);
    m_normalizedPositionLastFrame = position;

    constexpr float c_margin = 0.01f;  // this near to a page counts as on it
    const auto above = [](float at) { return static_cast<int>(std::ceil(at - c_margin)); };
    const auto below = [](float at) { return static_cast<int>(std::floor(at + c_margin)); };
    if (position < last) return FollowMovement(above(last), below(position));
    FollowMovement(below(last), above(position));
}

// Two transitions at once would each pop and push the stack. So a movement waits for the end of another one, and
// behind a screen that is no page it means nothing: the page that is shown next fetches the carousel.
bool CarouselOverlay::WaitsForOtherScreens() {
    const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
    if (m_activeTransition || !screens) return false;
    const int page = IndexOfCurrentScreen();
    if (page < 0 && screens->CurrentScreen()) {
        m_normalizedPositionLastFrame = m_screenScroller->PagePosition();
        m_request.reset();
    } else if (!screens->IsActiveTransition()) {
        return false;
    } else if (page >= 0 && !m_screenScroller->IsPointerDown()) {
        m_normalizedPositionLastFrame = static_cast<float>(page);
    }
    m_wasMoving = false;
    SetBlockInput(false);
    return true;
}

void CarouselOverlay::FollowMovement(int fromPage, int toPage) {
    const engine::Ref<ScreenManager> screens = ScreenManager::Instance();
    const int current = IndexOfCurrentScreen();
    const BaseScreen* const from = CarouselPages::Get().GetScreen(current >= 0 ? current : fromPage);
    const BaseScreen* const to = CarouselPages::Get().GetScreen(toPage);
    if (!screens || !from || !to) return;
    if (m_activeTransition) return m_activeTransition->SetFinalScreen(&to->Type());
    if (from == to) return;

    const std::optional<Request> request = std::exchange(m_request, std::nullopt);
    const ScreenPayload payload = request && request->page == CurrentPageIndex() ? request->payload : ScreenPayload();
    m_transitionSource = &from->Type();
    const auto transition =
        std::make_shared<DrivenScreenTransition>(payload, m_transitionSource, &to->Type(), StackInteraction::Replace);
    m_activeTransition = transition;
    screens->SetActiveTransition(transition);
    transition->FireStartedEvents(*screens);
}

// The hooks may jump the carousel, or ask for another page.
void CarouselOverlay::OnScreenSettled() {
    m_wasMoving = false;
    m_request.reset();
    SetBlockInput(false);
    const std::shared_ptr<DrivenScreenTransition> transition = std::exchange(m_activeTransition, nullptr);
    if (transition && ScreenManager::Instance()) transition->FireCompletedEvents(*ScreenManager::Instance());
}

// As one that came back to its source. Left open, it would hold up every later show.
void CarouselOverlay::AbandonTransition() {
    if (m_activeTransition) m_activeTransition->SetFinalScreen(m_transitionSource);
    OnScreenSettled();
}

void CarouselOverlay::OnLateUpdate() {
    m_movementProcessedInThisFrame = false;
    // A dialog that opens during a swipe can be used.
    if (m_blockingInput && UIDialogManager::IsInstanceValid() && UIDialogManager::Instance()->IsDialogActive())
        SetBlockInput(false);
}

void CarouselOverlay::OnDisabled() {
    AbandonTransition();
}

void CarouselOverlay::SetBlockInput(bool block) {
    if (std::exchange(m_blockingInput, block) != block) PointerInputModule_QM::SetBlockAllInputExceptDrag(block, this);
}

// --- Locks and tabs

bool CarouselOverlay::ScreenChangeEnabled() const {
    return (!m_scrollListIndex || m_scrollListIndex->Enabled()) && m_screenScroller->AllowsDragging();
}

void CarouselOverlay::SetScreenChangeEnabled(bool enabled) {
    if (m_scrollListIndex) m_scrollListIndex->SetEnabled(enabled);
    m_screenScroller->SetAllowDragging(enabled);
}

void CarouselOverlay::SetMainCarouselLock(const engine::Object& monitor) {
    m_lockMonitors.emplace_back(monitor);
    RefreshCarouselLockState();
}

void CarouselOverlay::ClearMainCarouselLock(const engine::Object& monitor) {
    std::erase(m_lockMonitors, &monitor);
    RefreshCarouselLockState();
}

void CarouselOverlay::ResetCarouselLock() {
    m_lockMonitors.clear();
    RefreshCarouselLockState();
}

void CarouselOverlay::RefreshCarouselLockState() {
    std::erase(m_lockMonitors, nullptr);
    SetScreenChangeEnabled(m_lockMonitors.empty());
}

void CarouselOverlay::SetToastSuppressed(int screenIndex, bool suppressed) {
    if (auto* const tabs = dynamic_cast<CarouselPageTabs*>(m_scrollListIndex.Get()))
        tabs->SetChildToastSuppressedState(screenIndex, suppressed);
}

void CarouselOverlay::HideUINotification(int screenIndex) {
    if (auto* const tabs = dynamic_cast<CarouselPageTabs*>(m_scrollListIndex.Get()))
        tabs->SetHiddenCounter(screenIndex);
}

bool CarouselScreenNavigator::HandleTransition(ScreenManager&, ScreenType sourceScreenType,
                                               ScreenType destinationScreenType, StackInteraction,
                                               const ScreenPayload& payload) {
    const CarouselPages& pages = CarouselPages::Get();
    if (!sourceScreenType || !destinationScreenType || pages.GetIndex(sourceScreenType) < 0) return false;
    return pages.SharedOverlay() && pages.SharedOverlay()->GotoScreenOfType(destinationScreenType, payload, false);
}
