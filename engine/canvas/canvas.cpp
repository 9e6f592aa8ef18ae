/*
 * Fits root canvases to the screen or to their camera's view and works out what is drawn in which
 * order. Enabled canvases register in a process-wide list, from which FitAll and InDrawingOrder
 * work. Setters of the mode, camera, scale and the like call Changed, which refits the canvas and
 * then sends a notice. Each canvas also caches its graphics: MarkOrder makes that cache stale here
 * and in the canvases above, and the next call of Graphics fills it again. An enabled scaler
 * supplies the scale factor during the fit.
 */
#include "engine/canvas/canvas.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "engine/base/process_state.h"
#include "engine/canvas/canvas_update.h"
#include "engine/canvas/graphic.h"
#include "engine/device/device.h"
#include "engine/objects/scene.h"

namespace engine {
namespace {

struct Registered {
    std::vector<Ref<Canvas>> list;
};

std::vector<Ref<Canvas>>& EnabledCanvases() {
    return ProcessState<Registered>().list;
}

template <class T>
T* EnabledOn(const SceneObject& object) {
    for (Component* component : object.Components()) {
        if (component->Enabled() && component->Type().IsA(TypeInfo::Of<T>())) return static_cast<T*>(component);
    }
    return nullptr;
}

// The scene, then each object's index among its siblings from the root down.
std::vector<int> PlaceInHierarchy(const SceneObject& object) {
    // Collected from the object up, then turned round: sibling 2 under root object 1 in the first
    // scene gives {0, 1, 2}. Compared number by number, a parent comes before its children.
    std::vector<int> place;
    for (const SceneObject* at = &object; at; at = at->Parent()) place.push_back(at->SiblingIndex());
    const auto& scenes = Scenes::All();
    const auto scene = std::ranges::find(scenes, object.GetScene(), &std::unique_ptr<Scene>::get);
    place.push_back(static_cast<int>(scene - scenes.begin()));
    std::ranges::reverse(place);
    return place;
}

// Lists a parent's graphics before those of its children, and siblings by index. The caller has to
// see to it that the object itself is active.
void AddGraphics(const SceneObject& object, std::vector<Ref<Graphic>>& graphics) {
    for (Component* component : object.Components()) {
        if (!component->Enabled()) continue;
        if (auto* const graphic = dynamic_cast<Graphic*>(component)) graphics.emplace_back(graphic);
    }
    for (int i = 0; i < object.ChildCount(); ++i) {
        const SceneObject& child = object.Child(i);
        const Canvas* const nested = child.GetComponent<Canvas>();  // switched off, it hides what is on it
        // A nested canvas that sorts for itself has a turn of its own in InDrawingOrder; its
        // graphics would be listed twice if they were added here.
        const bool drawnHere = !nested || (nested->Enabled() && !nested->OverridesSorting());
        if (child.IsActive() && drawnHere) AddGraphics(child, graphics);
    }
}

}  // namespace

const EnumTable& EnumTableOf(CanvasMode) {
    static constexpr EnumMember members[] = {{"ScreenOverlay", 0}, {"Camera", 1}};
    static constexpr EnumTable table{"CanvasMode", members};
    return table;
}

const EnumTable& EnumTableOf(VertexChannels) {
    static constexpr EnumMember members[] = {{"None", 0}, {"SecondUv", 1}, {"Normal", 2}, {"Tangent", 4}};
    static constexpr EnumTable table{"VertexChannels", members, true};
    return table;
}

void Canvas::Describe(TypeBuilder<Canvas>& type) {
    type.Class<CanvasComponent>("Canvas");
    type.Field("mode", &Canvas::m_mode);
    type.Field("worldCamera", &Canvas::m_worldCamera);
    type.Field("planeDistance", &Canvas::m_planeDistance);
    type.Field("overrideSorting", &Canvas::m_overrideSorting);
    type.Field("sortingOrder", &Canvas::m_sortingOrder);
    type.Field("referencePixelsPerUnit", &Canvas::m_referencePixelsPerUnit);
    type.Field("pixelPerfect", &Canvas::m_pixelPerfect);
    type.Field("extraChannels", &Canvas::m_extraChannels);
    // Unlike the field, the member goes through SortingOrder, which gives a nested canvas that
    // doesn't override the order of the one above.
    type.Member("sortingOrder", &Canvas::SortingOrder, &Canvas::SetSortingOrder);
}

// Starts with the object itself, so whoever looks for an ancestor passes the parent.
Canvas* Canvas::Above(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->Parent()) {
        if (!at->IsActiveInHierarchy()) continue;
        if (Canvas* const canvas = EnabledOn<Canvas>(*at)) return canvas;
    }
    return nullptr;
}

bool Canvas::IsRoot() const {
    const SceneObject* const parent = sceneObject().Parent();
    return !parent || !Above(*parent);
}

Canvas& Canvas::RootCanvas() const {
    auto* root = const_cast<Canvas*>(this);
    while (const SceneObject* const parent = root->sceneObject().Parent()) {
        Canvas* const above = Above(*parent);
        if (!above) break;
        root = above;
    }
    return *root;
}

const Camera* Canvas::EventCamera() const {
    const Canvas& root = RootCanvas();
    // The root decides for the canvases nested in it. Camera mode without a camera gives null as
    // well, and is then fitted and sorted like an overlay.
    return root.m_mode == CanvasMode::Camera ? root.m_worldCamera.Get() : nullptr;
}

void Canvas::SetMode(CanvasMode mode) {
    if (mode == m_mode) return;
    m_mode = mode;
    Changed();
}

void Canvas::SetWorldCamera(Ref<Camera> camera) {
    if (camera == m_worldCamera) return;
    m_worldCamera = camera;
    Changed();
}

void Canvas::SetScaleFactor(float factor) {
    // FitToScreen divides by the factor, and calls this in turn: the first test is what ends that
    // circle.
    if (factor == m_scaleFactor || factor <= 0) return;
    m_scaleFactor = factor;
    Changed();
}

void Canvas::SetPixelPerfect(bool snaps) {
    if (snaps == m_pixelPerfect) return;
    m_pixelPerfect = snaps;
    Changed();
}

void Canvas::SetExtraChannels(VertexChannels channels) {
    if (channels == m_extraChannels) return;
    m_extraChannels = channels;
    Changed();
}

void Canvas::Changed() {
    // OnEnabled calls this again and so makes up for what changed while the canvas was off.
    if (!IsActiveAndEnabled()) return;
    FitToScreen();
    TellCanvasNotice(sceneObject(), &CanvasNotices::OnCanvasChanged, Reach::Tree);
}

// --- Place on the screen

void Canvas::FitToScreen() {
    RectTransform* const place = RectTransform::Of(sceneObject());
    if (!place || !IsActiveAndEnabled() || !IsRoot()) return;
    const Device& device = Device::Current();
    const Camera* const camera = EventCamera();
    const Rect pixels =
        camera ? camera->PixelRect()
               : Rect{0, 0, static_cast<float>(device.screenWidth), static_cast<float>(device.screenHeight)};
    // An empty view would give a size of zero, by which the camera's scale below is divided.
    if (pixels.width <= 0 || pixels.height <= 0) return;
    if (const CanvasScaler* const scaler = EnabledOn<CanvasScaler>(sceneObject())) {
        SetScaleFactor(scaler->FactorFor({pixels.width, pixels.height}));
    }

    // In canvas units: 1920 by 1080 pixels with a factor of 1.5 make 1280 by 720, and the local
    // scale turns them back into pixels.
    const Vec2 size = Vec2{pixels.width, pixels.height} / m_scaleFactor;
    place->SetPivot({0.5f, 0.5f});
    place->SetSize(Axis::Horizontal, size.x);
    place->SetSize(Axis::Vertical, size.y);
    if (!camera) {
        place->SetPosition({pixels.Center().x, pixels.Center().y, 0});
        place->SetRotation({});
        place->SetLocalScale({m_scaleFactor, m_scaleFactor, m_scaleFactor});
        return;
    }
    // The view's height at the plane is measured in world units: 10 units for a canvas 1000 high
    // give a scale of 0.01.
    const Vec3 bottom = camera->ViewportToWorld({0.5f, 0, m_planeDistance});
    const Vec3 top = camera->ViewportToWorld({0.5f, 1, m_planeDistance});
    const float scale = Length(top - bottom) / size.y;
    place->SetPosition(camera->ViewportToWorld({0.5f, 0.5f, m_planeDistance}));
    place->SetRotation(camera->transform().Rotation());
    place->SetLocalScale({scale, scale, scale});
}

void Canvas::FitAll() {
    // A copy, because fitting can send notices, and what they reach may enable or disable canvases
    // meanwhile.
    const std::vector<Ref<Canvas>> canvases = EnabledCanvases();
    for (const Ref<Canvas>& canvas : canvases) {
        if (canvas) canvas->FitToScreen();
    }
}

// --- Order

void Canvas::SetOverrideSorting(bool overrides) {
    if (overrides == m_overrideSorting) return;
    m_overrideSorting = overrides;
    MarkOrder();
    Changed();  // other masks reach what is below
}

int Canvas::SortingOrder() const {
    if (m_overrideSorting || IsRoot()) return m_sortingOrder;
    return Above(*sceneObject().Parent())->SortingOrder();
}

// Needs no mark: InDrawingOrder reads the number anew each time, and Graphics doesn't depend on
// it.
void Canvas::SetSortingOrder(int order) {
    m_sortingOrder = order;
}

void Canvas::MarkOrder() {
    m_orderMarked = true;
    // The canvases above may list the same graphics.
    const SceneObject* const parent = sceneObject().Parent();
    if (Canvas* const above = parent ? Above(*parent) : nullptr) above->MarkOrder();
}

const std::vector<Ref<Graphic>>& Canvas::Graphics() const {
    if (std::exchange(m_orderMarked, false)) {
        m_graphics.clear();
        if (IsActiveAndEnabled()) AddGraphics(sceneObject(), m_graphics);
    }
    return m_graphics;
}

std::vector<Ref<Canvas>> Canvas::InDrawingOrder() {
    struct Turn {
        Ref<Canvas> canvas;
        bool overScreen;  // after everything that cameras draw
        float cameraDepth;
        int sortingOrder;
        std::vector<int> place;
        // False sorts before true, so canvases with a camera come first; then lower depth, lower
        // order and the earlier place decide in turn.
        auto Key() const { return std::tie(overScreen, cameraDepth, sortingOrder, place); }
    };
    std::vector<Turn> turns;
    for (const Ref<Canvas>& canvas : EnabledCanvases()) {
        // A nested canvas that doesn't override is left out, since the one above lists its
        // graphics.
        if (!canvas || !canvas->IsActiveAndEnabled() || !(canvas->m_overrideSorting || canvas->IsRoot())) continue;
        const Camera* const camera = canvas->EventCamera();
        turns.push_back({canvas, !camera, camera ? camera->depth : 0, canvas->m_sortingOrder,
                         PlaceInHierarchy(canvas->sceneObject())});
    }
    std::ranges::sort(turns, [](const Turn& a, const Turn& b) { return a.Key() < b.Key(); });
    std::vector<Ref<Canvas>> canvases;
    for (const Turn& turn : turns) canvases.push_back(turn.canvas);
    return canvases;
}

// --- Notices

void Canvas::OnEnabled() {
    EnabledCanvases().emplace_back(this);
    CanvasUpdate::JoinFrames();
    MarkOrder();
    Changed();
}

void Canvas::OnDisabled() {
    std::erase(EnabledCanvases(), this);
    MarkOrder();
    // Changed does nothing for a canvas that is off, so the notice is sent from here.
    TellCanvasNotice(sceneObject(), &CanvasNotices::OnCanvasChanged, Reach::Tree);
}

void Canvas::OnParentChanged() {
    MarkOrder();
    Changed();
}

// --- Scaler

void CanvasScaler::Describe(TypeBuilder<CanvasScaler>& type) {
    type.Class<CanvasComponent>("CanvasScaler");
    type.Field("referenceResolution", &CanvasScaler::m_referenceResolution);
    type.Field("minWidth", &CanvasScaler::m_minWidth);
}

void CanvasScaler::SetReferenceResolution(Vec2 resolution) {
    m_referenceResolution = resolution;
    OnEnabled();
}

// With a reference height of 1080 and a minimum width of 1200, a screen of 1080 by 2160 gives 2 by
// height but 0.9 by width; the smaller wins and leaves the canvas 1200 units wide.
float CanvasScaler::FactorFor(Vec2 screen) const {
    const float byHeight = m_referenceResolution.y > 0 ? screen.y / m_referenceResolution.y : 1;
    return m_minWidth > 0 ? std::min(byHeight, screen.x / m_minWidth) : byHeight;
}

void CanvasScaler::OnEnabled() {
    if (Canvas* const canvas = GetComponent<Canvas>()) canvas->FitToScreen();
}

void CanvasScaler::OnDisabled() {
    // FitToScreen sets a factor only where a scaler is enabled, so the last one would stay.
    if (Canvas* const canvas = GetComponent<Canvas>()) canvas->SetScaleFactor(1);
}

}  // namespace engine
