#pragma once

#include <vector>

#include "engine/canvas/canvas_component.h"
#include "engine/shown/views/camera.h"

namespace engine {

class Graphic;

enum class CanvasMode { ScreenOverlay, Camera };
const EnumTable& EnumTableOf(CanvasMode);

// What a vertex carries beyond its position, colour and first texture coordinates.
enum class VertexChannels { None = 0, SecondUv = 1, Normal = 2, Tangent = 4 };
const EnumTable& EnumTableOf(VertexChannels);

// Draws the graphics on and below its object. A root canvas fills the screen or its camera's part of it, and places its
// own rectangle for that. A nested one is drawn at its place in the hierarchy unless it has an order of its own.
class Canvas : public CanvasComponent {
public:
    static void Describe(TypeBuilder<Canvas>& type);
    static Canvas* Above(const SceneObject& object);  // the nearest active one on the object or above it, or none

    bool IsRoot() const;
    Canvas& RootCanvas() const;

    CanvasMode Mode() const { return RootCanvas().m_mode; }
    void SetMode(CanvasMode mode);
    // The camera that draws the root canvas. Without one it is laid over the screen, whatever its mode.
    Camera* WorldCamera() const { return RootCanvas().m_worldCamera.Get(); }
    void SetWorldCamera(Ref<Camera> camera);
    // The same for whoever asks where a point of the screen lies: none for a canvas over the screen itself.
    const Camera* EventCamera() const;

    // Order among the canvases of one camera, or among those over the screen; higher is drawn later. For a nested
    // canvas it holds only with the override, which may be set while the object is inactive.
    bool OverridesSorting() const { return m_overrideSorting; }
    void SetOverrideSorting(bool overrides);
    int SortingOrder() const;
    void SetSortingOrder(int order);

    float ReferencePixelsPerUnit() const { return RootCanvas().m_referencePixelsPerUnit; }
    float ScaleFactor() const { return RootCanvas().m_scaleFactor; }  // pixels of the screen for one canvas unit
    void SetScaleFactor(float factor);
    bool IsPixelPerfect() const { return RootCanvas().m_pixelPerfect; }  // drawn rectangles snap to whole pixels
    void SetPixelPerfect(bool snaps);
    void SetExtraChannels(VertexChannels channels);

    Matrix4 LocalToWorld() const { return transform().LocalToWorld(); }

    // Active, enabled graphics in drawing order, with those of nested canvases that have no order of their own.
    const std::vector<Ref<Graphic>>& Graphics() const;
    // Root canvases and nested ones with an order of their own, the one drawn first at the front.
    static std::vector<Ref<Canvas>> InDrawingOrder();
    // Call when graphics below were added, removed or moved in the hierarchy.
    void MarkOrder();

    void FitToScreen();  // a root canvas does so in each frame, before the layout
    static void FitAll();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnParentChanged() override;

private:
    void Changed();

    CanvasMode m_mode = CanvasMode::ScreenOverlay;
    Ref<Camera> m_worldCamera;
    float m_planeDistance = 100;
    bool m_overrideSorting = false;
    int m_sortingOrder = 0;
    float m_referencePixelsPerUnit = 100;
    float m_scaleFactor = 1;
    bool m_pixelPerfect = false;
    VertexChannels m_extraChannels = VertexChannels::None;

    mutable std::vector<Ref<Graphic>> m_graphics;
    mutable bool m_orderMarked = true;
};

// Sizes the root canvas beside it in units of a reference screen: as many of them fit into the height as that one has.
class CanvasScaler : public CanvasComponent {
public:
    static void Describe(TypeBuilder<CanvasScaler>& type);

    Vec2 ReferenceResolution() const { return m_referenceResolution; }
    void SetReferenceResolution(Vec2 resolution);
    float FactorFor(Vec2 screen) const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Vec2 m_referenceResolution{1920, 1080};
    float m_minWidth = 0;  // a narrower screen gets more units in its height, so that this many fit across
};

}  // namespace engine
