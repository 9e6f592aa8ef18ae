/*
 * Holds the gallery's pages for pictures and for motion. The picture page swaps a sprite and
 * realigns its window each frame. The two motion pieces turn a number into a picture: the page
 * index turns the scroll position into a blend for each tab, and the flight passes its tween value
 * on to a path.
 */
#include "game/client/gallery/exhibits.h"

#include <cmath>

#include "engine/objects/layers.h"
#include "game/core/utilities/extension_methods.h"
#include "game/ui/tweens/driven.h"
#include "game/ui/tweens/paths/animatable_over_time.h"

void GalleryPicturesScreen::Describe(engine::TypeBuilder<GalleryPicturesScreen>& type) {
    type.Class<BaseScreen>("GalleryPicturesScreen");
    ENGINE_FIELDS(m_window, m_figure, m_chosen);
    type.Operation("ChooseTheOther", &GalleryPicturesScreen::ChooseTheOther);
}

void GalleryPicturesScreen::ChooseTheOther() {
    // Any name but "Gold" leads to "Gold", so the two alternate whatever was chosen at first.
    m_chosen->Choose(m_chosen->ChosenName() == "Gold" ? "BigGem" : "Gold");
}

void GalleryPicturesScreen::OnCreated() {
    BaseScreen::OnCreated();
    QM::ExtensionMethods::SetLayerRecursively(m_figure.Get(), engine::LayerByName("UI3D2"));
}

// The camera is aligned only as that is enabled, but this screen slides and its window may be resized.
void GalleryPicturesScreen::OnLateUpdate() {
    m_window->SetEnabled(false);
    m_window->SetEnabled(true);
}

void GalleryMotionScreen::Describe(engine::TypeBuilder<GalleryMotionScreen>& type) {
    type.Class<BaseScreen>("GalleryMotionScreen");
}

void GalleryPageIndex::Describe(engine::TypeBuilder<GalleryPageIndex>& type) {
    type.Class<UIScrollPageIndex>("GalleryPageIndex");
}

void GalleryPageIndex::OnLateUpdate() {
    for (int page = 0; page < ItemCount(); ++page) {
        // Measured in pages. At position 1.25, tab 1 gets a blend of 0.75 and tab 2 gets 0.25; tab
        // 0 gets -0.25, since nothing is clamped here.
        const float distance = std::abs(m_scrollSnapComponent->PagePosition() - static_cast<float>(page));
        m_usableChildren[page]->GetComponent<DrivenTweenerGroup>()->SetBlend(1 - distance);
    }
}

void GalleryFlight::Describe(engine::TypeBuilder<GalleryFlight>& type) {
    type.Class<Tweener>("GalleryFlight");
}

void GalleryFlight::ApplyValue() {
    // The path is looked up at each value, and without one on the same object the value is
    // dropped.
    if (auto* const path = GetComponent<BaseAnimatableOverTime>()) path->SetSingleObjectProgress(GetTweenValue());
}
