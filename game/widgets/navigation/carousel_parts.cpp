#include "game/widgets/navigation/carousel_parts.h"

#include <map>

#include "engine/base/process_state.h"
#include "engine/objects/scene.h"
#include "game/core/components/auto_component.h"
#include "game/core/messages/messaging.h"
#include "game/widgets/parts.h"
#include "game/widgets/widget_surroundings.h"

namespace {

struct CarouselRegistry {
    std::map<int, engine::Ref<engine::RectTransform>> targets;
    engine::Ref<ScrollTransitionController> controller;
};

CarouselRegistry& KnownCarouselParts() {
    return engine::ProcessState<CarouselRegistry>();
}

}  // namespace

void CarouselTarget::Describe(engine::TypeBuilder<CarouselTarget>& type) {
    type.Class<engine::Component>("CarouselTarget");
    ENGINE_FIELDS(m_screenIndex);
}

engine::RectTransform* CarouselTarget::GetMapping(int index) {
    const auto found = KnownCarouselParts().targets.find(index);
    return found != KnownCarouselParts().targets.end() ? found->second.Get() : nullptr;
}

void CarouselTarget::OnEnabled() {
    KnownCarouselParts().targets[m_screenIndex] = engine::RectTransform::Of(sceneObject());
}

void CarouselTarget::OnDisabled() {
    KnownCarouselParts().targets.erase(m_screenIndex);
}

void ScrollTransitionController::Describe(engine::TypeBuilder<ScrollTransitionController>& type) {
    type.Class<engine::Component>("ScrollTransitionController");
    ENGINE_FIELDS(m_animationCurve);
    type.Wire("m_pageScroller", &ScrollTransitionController::m_pageScroller);
}

ScrollTransitionController* ScrollTransitionController::ActiveController() {
    return KnownCarouselParts().controller.Get();
}

void ScrollTransitionController::OnCreated() {
    QM::AutoComponent::Setup(*this);
}

void ScrollTransitionController::OnEnabled() {
    KnownCarouselParts().controller = this;
}

void ScrollTransitionController::OnDisabled() {
    KnownCarouselParts().controller = nullptr;
}

void ScrollForwarder::Describe(engine::TypeBuilder<ScrollForwarder>& type) {
    type.Class<engine::Component>("ScrollForwarder");
    ENGINE_FIELDS(m_onlySideways);
}

// Not when it is created: the carousel may be hidden then.
void ScrollForwarder::OnBeginDrag(engine::PointerEvent& event) {
    if (!m_scroller) m_scroller = engine::Scenes::FindObject("ScreenScroller");
    const engine::Vec2 way = event.position - event.pressPosition;
    m_forwards = !m_onlySideways || std::abs(way.x) > std::abs(way.y);
    Forward<engine::BeginDragHandler>(event);
}

void NavBarOverlay::Describe(engine::TypeBuilder<NavBarOverlay>& type) {
    type.Class<BaseOverlay>("NavBarOverlay");
}

void NavBarButtonLockHandler::Describe(engine::TypeBuilder<NavBarButtonLockHandler>& type) {
    type.Class<engine::Component>("NavBarButtonLockHandler");
    ENGINE_FIELDS(m_lockIcon, m_normalIcon, m_highlightIcon, m_linkedScreenName);
}

void NavBarButtonLockHandler::OnCreated() {
    OnCarouselScreenDisabled(m_linkedScreenName, false);
    m_listening.To(Messages::OnCarouselScreenDisabled, this, &NavBarButtonLockHandler::OnCarouselScreenDisabled);
}

void NavBarButtonLockHandler::OnDestroyed() {
    m_listening.Stop();
}

void NavBarButtonLockHandler::OnCarouselScreenDisabled(const std::string& screenName, bool locked) {
    if (screenName != m_linkedScreenName) return;
    ShowPart(m_normalIcon, !locked);
    ShowPart(m_highlightIcon, !locked);
    ShowPart(m_lockIcon, locked);
}
