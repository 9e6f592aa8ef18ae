#pragma once

#include "engine/canvas/canvas_component.h"

namespace engine {

class Graphic;

// Joins a rebuild of the layout, to act on sizes that are right.
class LayoutFollower {
public:
    virtual void OnLayoutRebuilt() = 0;

protected:
    ~LayoutFollower() = default;
};

// Brings what changed on the canvases up to date: once a frame, after all updates and before drawing. First the layout,
// then clipping, then meshes. Changes made in an update so show in the same frame, but sizes measured there are those
// of the frame before.
class CanvasUpdate {
public:
    // Queues the topmost element whose layout the object can change. Nothing happens without a controller above.
    static void MarkLayout(const SceneObject& element);
    static void MarkGraphic(Graphic& graphic);             // Graphic::Rebuild is called once
    static void JoinLayout(Ref<LayoutFollower> follower);  // for the next rebuild only

    static void RebuildNow(const RectTransform& element);  // its layout alone, and that of all below
    static void UpdateNow();                               // everything that is marked, on all canvases
    static bool IsRebuildingLayout();

private:
    friend class Canvas;
    friend class RectTransform;
    static void JoinFrames();
    static void Resized(const RectTransform& element);
};

}  // namespace engine
