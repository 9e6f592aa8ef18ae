#pragma once

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/canvas/paged_view.h"
#include "engine/canvas/pointer_event.h"
#include "engine/canvas/rect_transform.h"
#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "engine/shown/motion/curve.h"
#include "engine/types/type_info.h"
#include "game/core/messages/listening.h"
#include "game/ui/overlays/base_overlay.h"

// The place of one page in the carousel, known by the page's index while it is enabled.
class CarouselTarget : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<CarouselTarget>& type);

    static engine::RectTransform* GetMapping(int index);  // or none

    void OnEnabled() override;
    void OnDisabled() override;

private:
    int m_screenIndex = 0;
};

// How far the carousel is from the page that shows the 3D scene, for the effects that blend it with the flat ones.
class ScrollTransitionController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<ScrollTransitionController>& type);

    static constexpr int c_3DScreenIndex = 2;
    static ScrollTransitionController* ActiveController();  // or none

    bool On3DBackedScreen() const { return Distance() <= 1; }
    float Get2DFadeRaw() const { return std::min(Distance(), 1.0f); }
    float Get2DFade(bool inverted) const {
        return m_animationCurve.Evaluate(inverted ? 1 - Get2DFadeRaw() : Get2DFadeRaw());
    }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    float Distance() const { return std::abs(m_pageScroller->PagePosition() - c_3DScreenIndex); }

    engine::Ref<engine::PagedView> m_pageScroller;
    engine::Curve m_animationCurve = engine::Curve::Linear(0, 0, 1, 1);
};

// Lets the player swipe the carousel from the widget that it lies on. On a list that scrolls up and down it only takes
// what begins sideways.
class ScrollForwarder : public engine::Component,
                        public engine::BeginDragHandler,
                        public engine::DragHandler,
                        public engine::EndDragHandler {
public:
    static void Describe(engine::TypeBuilder<ScrollForwarder>& type);

    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override { Forward<engine::DragHandler>(event); }
    void OnEndDrag(engine::PointerEvent& event) override { Forward<engine::EndDragHandler>(event); }

private:
    template <class Handler>
    void Forward(engine::PointerEvent& event) const {
        if (!m_scroller || !m_forwards) return;
        for (Handler* handler : m_scroller->GetComponents<Handler>()) handler->Handle(event);
    }

    bool m_onlySideways = false;

    engine::Ref<engine::SceneObject> m_scroller;
    bool m_forwards = true;
};

class NavBarOverlay : public BaseOverlay {
public:
    static void Describe(engine::TypeBuilder<NavBarOverlay>& type);
};

// Shows a lock in place of a tab's icon while its page is locked.
class NavBarButtonLockHandler : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<NavBarButtonLockHandler>& type);

    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnCarouselScreenDisabled(const std::string& screenName, bool locked);

    engine::Ref<engine::SceneObject> m_lockIcon, m_normalIcon, m_highlightIcon;
    std::string m_linkedScreenName;  // of the page's object
    QM::Listening m_listening;
};
