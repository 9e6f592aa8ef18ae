#pragma once

#include "game/ui/cameras/placement.h"
#include "game/ui/images/choose_image_sprite.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/scrolling/page_index.h"
#include "game/ui/tweens/tweener.h"

// Image effects, and models on the canvas and in a window of it.
class GalleryPicturesScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GalleryPicturesScreen>& type);
    void ChooseTheOther();

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    engine::Ref<AlignCameraToRectTransform> m_window;
    engine::Ref<engine::SceneObject> m_figure;  // seen through it
    engine::Ref<ChooseImageSprite> m_chosen;
};

class GalleryMotionScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GalleryMotionScreen>& type);
};

// Lights each tab as far as its page is in view.
class GalleryPageIndex : public UIScrollPageIndex {
public:
    static void Describe(engine::TypeBuilder<GalleryPageIndex>& type);

    void OnCreated() override { Init(); }
    void OnLateUpdate() override;
};

// Sets the progress of the path beside it, as a timeline would.
class GalleryFlight : public Tweener {
public:
    static void Describe(engine::TypeBuilder<GalleryFlight>& type);

private:
    void ApplyValue() override;
};
