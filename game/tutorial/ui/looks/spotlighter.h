#pragma once

#include "engine/canvas/graphic.h"
#include "engine/canvas/sprite.h"
#include "engine/shown/views/camera.h"
#include "game/ui/tooltips/layout_variants.h"

// Dims all but a window around one target, and follows it: a rectangle over the screen, or any object that a camera
// sees, of which the window is then a point with its margins. Its sprite frames the window; the rest shows the texel at
// the texture's bottom left. For what a camera sees it is as large as its canvas, with its pivot at the bottom left.
class UISpotlighter : public engine::Graphic, public IUISpotlighter {
public:
    static void Describe(engine::TypeBuilder<UISpotlighter>& type);

    enum class BoundsType { Rect, Canvas };  // what it dims: its own rectangle, or the screen
    friend const engine::EnumTable& EnumTableOf(BoundsType);
    enum class TargetMode { Overlay, World };

    void SetTargetRect(engine::Ref<engine::RectTransform> target) override;
    void SetTargetWorld(engine::Ref<engine::Transform> target, engine::Ref<engine::Camera> worldCamera,
                        engine::Vec3 worldTrackingOffset);
    void SetTweenDelay(float delay) override;  // of its fade

    engine::Sprite* GetSprite() const { return m_sprite.Get(); }
    void SetSprite(engine::Ref<engine::Sprite> sprite);
    bool HasBorder() const;
    float PixelsPerUnit() const;
    engine::Texture* MainTexture() const override;

    void OnStarted() override { Init(); }
    void OnLateUpdate() override;

protected:
    void BuildMesh(engine::VertexStream& stream) override;

private:
    // What the window follows: it is drawn anew when one of them changes. The camera's own movement is not among them.
    struct Tracked {
        engine::Vec3 position;
        engine::Vec3 scale;  // of a rectangle its size
        engine::Vec3 ownScale;
        float fieldOfView = 0;
    };

    void Init();
    bool HasTarget() const;
    Tracked Track() const;
    void PlaceWindow();
    void AddSimpleFrame(engine::VertexStream& stream) const;
    void AddSlicedFrame(engine::VertexStream& stream) const;
    void AddMasks(engine::VertexStream& stream) const;

    engine::Ref<engine::RectTransform> m_targetRect;
    engine::Ref<engine::Transform> m_targetTransform;
    engine::Ref<engine::Camera> m_worldCamera;
    engine::Vec3 m_worldTrackingOffset;
    engine::Ref<engine::Sprite> m_sprite;
    float m_padding = 0;
    BoundsType m_extent = BoundsType::Rect;

    TargetMode m_mode = TargetMode::Overlay;
    Tracked m_tracked;
    engine::Vec2 m_windowBLInLocal, m_windowTRInLocal;
    bool m_forceUpdatePos = false;
};
