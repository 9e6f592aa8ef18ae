/*
 * Gathers what was marked as changed and works it off in one go. MarkLayout climbs to the topmost
 * element that a change can reach and queues it once, while MarkGraphic and JoinLayout fill lists
 * of their own. UpdateNow, which JoinFrames hooks into the frame loop, fits the canvases, runs a
 * Rebuild for each queued element, tells the followers, then does clipping and meshes. All of them
 * share one Marked, and layout goes before meshes so that these are built at settled sizes.
 */
#include "engine/canvas/canvas_update.h"

#include <algorithm>
#include <ranges>
#include <unordered_set>
#include <utility>

#include "engine/base/guard.h"
#include "engine/base/process_state.h"
#include "engine/base/work_done.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/interface_of.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/mask.h"
#include "engine/time/loop.h"

namespace engine {
namespace {

struct Marked {
    std::vector<Ref<RectTransform>> layouts;   // topmost elements
    std::unordered_set<std::uint64_t> queued;  // their ids, so that each is there once
    std::vector<Ref<LayoutFollower>> followers;
    std::vector<Ref<Graphic>> graphics;

    // The element whose rebuild is running, or null. Resized reads it to tell sizes set by the
    // layout from changes made outside of one.
    const RectTransform* rebuilding = nullptr;
    bool updating = false;
    bool joinedFrames = false;
};

Marked& TheMarked() {
    return ProcessState<Marked>();
}

void QueueLayout(RectTransform& topmost) {
    // The set decides: an id already in it leaves the list alone, until UpdateLayout takes it out
    // at the element's turn.
    if (TheMarked().queued.insert(topmost.InstanceId()).second) TheMarked().layouts.emplace_back(topmost);
}

enum class Controls { Anything, Children };

bool HasController(const SceneObject& object, Controls what) {
    return std::ranges::any_of(object.Components(), [what](const Component* component) {
        if (!component->IsActiveAndEnabled()) return false;
        const auto* const controller = InterfaceOf<LayoutController>(*component);
        return controller && (what == Controls::Anything || controller->PlacesChildren());
    });
}

// A change of one element reaches up as far as groups lie without a gap above it.
RectTransform* TopmostLayout(const SceneObject& object) {
    RectTransform* const element = RectTransform::Of(object);
    if (!element) return nullptr;
    // For an element in group B, itself in group A, the climb ends at A. If its parent has no
    // controller that places children, the climb stops at once, and the element is returned only
    // if it has a controller itself, else null.
    RectTransform* topmost = HasController(object, Controls::Anything) ? element : nullptr;
    for (RectTransform* above = element->ParentRect(); above; above = above->ParentRect()) {
        if (!HasController(above->sceneObject(), Controls::Children)) break;
        topmost = above;
    }
    return topmost;
}

// One rebuild: all that takes part, parents before children, and the four passes over it.
class Rebuild {
public:
    explicit Rebuild(const RectTransform& topmost) { Add(topmost.sceneObject()); }

    // Widths are placed before vertical inputs are calculated, so a height may depend on the final
    // width, as that of wrapped text does.
    void Run() {
        Calculate(&LayoutSource::CalculateHorizontalInputs);
        Place(&LayoutController::PlaceHorizontally);
        Calculate(&LayoutSource::CalculateVerticalInputs);
        Place(&LayoutController::PlaceVertically);
    }

private:
    template <class Part>
    struct Step {
        Component* component;
        Part* part;
    };

    void Add(const SceneObject& object) {
        // Index where this object's controllers begin. With 3 already listed, a group goes in at
        // 3; a controller found after it that places no children is then put at 3 and moves the
        // group to 4.
        const std::size_t own = m_controllers.size();
        bool placesChildren = false;
        for (Component* component : object.Components()) {
            if (!component->IsActiveAndEnabled()) continue;
            if (auto* const source = InterfaceOf<LayoutSource>(*component)) m_sources.push_back({component, source});
            auto* const controller = InterfaceOf<LayoutController>(*component);
            if (!controller) continue;
            // Its own size first: the groups beside it place children inside that.
            const auto place = controller->PlacesChildren() ? m_controllers.end() : m_controllers.begin() + own;
            m_controllers.insert(place, {component, controller});
            placesChildren |= controller->PlacesChildren();
        }
        // Without a group here, nothing in this rebuild places the children, so the descent ends.
        if (!placesChildren) return;
        for (int i = 0; i < object.ChildCount(); ++i) {
            if (object.Child(i).IsActive()) Add(object.Child(i));
        }
    }

    void Calculate(void (LayoutSource::*pass)()) {
        // Backwards through a list with parents first, so a parent adds up children that are
        // already calculated.
        for (const auto& [component, source] : std::views::reverse(m_sources)) Call(*component, *source, pass);
    }
    void Place(void (LayoutController::*pass)()) {
        for (const auto& [component, controller] : m_controllers) Call(*component, *controller, pass);
    }

    // An earlier call may have switched it off. What was destroyed is freed only at the end of the frame.
    template <class Part>
    static void Call(const Component& component, Part& part, void (Part::*pass)()) {
        if (component.IsActiveAndEnabled()) Guarded(&component, "layout", [&] { (part.*pass)(); });
    }

    std::vector<Step<LayoutSource>> m_sources;
    std::vector<Step<LayoutController>> m_controllers;
};

void RunRebuild(RectTransform& topmost) {
    ++WorkDone::SoFar().layouts;
    // Put back afterwards rather than cleared, as RebuildNow may be called from within another
    // rebuild.
    const RectTransform* const around = std::exchange(TheMarked().rebuilding, &topmost);
    Rebuild(topmost).Run();
    TheMarked().rebuilding = around;
}

// Elements that change their size may hold layouts of their own, which join the queue while it is worked off. Each gets
// its turn once: what marks it again waits for the next update.
void UpdateLayout() {
    Marked& marked = TheMarked();
    std::vector<Ref<RectTransform>> later;
    std::unordered_set<std::uint64_t> done;
    // Goes by index and reads the size anew each time, since a rebuild can append to the list and
    // move its storage.
    for (std::size_t i = 0; i < marked.layouts.size(); ++i) {
        const Ref<RectTransform> topmost = marked.layouts[i];
        if (topmost && !done.insert(topmost.TargetId()).second) {
            // Its id stays in the queued set, so marking it again before the next update adds no
            // second entry.
            later.push_back(topmost);
            continue;
        }
        // Done before the rebuild, so that a change made during it can queue the element once
        // more.
        marked.queued.erase(topmost.TargetId());
        if (topmost) RunRebuild(*topmost);
    }
    // Set before the followers run: a layout they mark is added to this list and waits for the
    // next update.
    marked.layouts = std::move(later);
    for (const Ref<LayoutFollower>& follower : std::exchange(marked.followers, {})) {
        if (!follower) continue;
        Guarded(dynamic_cast<Object*>(follower.Get()), "after the layout", [&] { follower->OnLayoutRebuilt(); });
    }
}

void UpdateGraphics() {
    // The list is emptied first, so a graphic marked while meshes are built is kept for the next
    // update.
    for (const Ref<Graphic>& graphic : std::exchange(TheMarked().graphics, {})) {
        if (!graphic || !graphic->IsActiveAndEnabled()) continue;
        Guarded(graphic.Get(), "building its mesh", [&] { graphic->Rebuild(); });
    }
}

}  // namespace

void CanvasUpdate::JoinFrames() {
    if (std::exchange(TheMarked().joinedFrames, true)) return;
    Loop::Join(FrameStep::Layout, UpdateNow);
}

void CanvasUpdate::MarkLayout(const SceneObject& element) {
    RectTransform* const topmost = TopmostLayout(element);
    if (!topmost) return;
    JoinFrames();
    QueueLayout(*topmost);
}

void CanvasUpdate::Resized(const RectTransform& element) {
    const RectTransform* const rebuilding = TheMarked().rebuilding;
    if (!rebuilding) return MarkLayout(element.sceneObject());
    // The running rebuild comes to its own elements by itself.
    if (!HasController(element.sceneObject(), Controls::Anything)) return;
    RectTransform* const topmost = TopmostLayout(element.sceneObject());
    // The element being rebuilt is left out, or the sizes it sets itself would queue it again.
    if (topmost && topmost != rebuilding) QueueLayout(*topmost);
}

void CanvasUpdate::MarkGraphic(Graphic& graphic) {
    JoinFrames();
    TheMarked().graphics.emplace_back(graphic);
}

void CanvasUpdate::JoinLayout(Ref<LayoutFollower> follower) {
    JoinFrames();
    TheMarked().followers.push_back(follower);
}

void CanvasUpdate::RebuildNow(const RectTransform& element) {
    // Runs at once, without climbing to a topmost element or touching the queue; an element that
    // is also queued is rebuilt again in the update.
    RunRebuild(const_cast<RectTransform&>(element));
}

void CanvasUpdate::UpdateNow() {
    // A call from within an update returns here instead of working on the same lists a second
    // time.
    if (std::exchange(TheMarked().updating, true)) return;
    Canvas::FitAll();
    UpdateLayout();
    UpdateClipping();
    UpdateGraphics();
    TheMarked().updating = false;
}

bool CanvasUpdate::IsRebuildingLayout() {
    return TheMarked().rebuilding;
}

}  // namespace engine
