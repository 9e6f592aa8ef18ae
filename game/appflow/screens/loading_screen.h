#pragma once

#include <vector>

#include "engine/canvas/canvas.h"
#include "game/ui/tweens/tweener.h"

// Covers the game from its creation until it is dismissed, across scene loads. Screens are dismissed oldest first.
class LoadingScreen : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<LoadingScreen>& type);

    static constexpr int c_orderInLayerDefault = 2000;
    static constexpr int c_orderInLayerIfDialogActive = 1400;
    static constexpr float c_fadeRate = 3;  // of the fades between loading screens: a third of a second

    static int NumActiveScreens();
    static void Dismiss();
    static void DismissAndFadeOutLoadingScreen();  // and whatever else covers the game: the fade, the overlay
    static bool CanContinueAfterLoading();         // only while exactly one is queued
    static void FadeInFromBlack();                 // nothing unless the screen is fully black

    void OnCreated() override;
    void OnUpdate() override;
    void OnDestroyed() override;

protected:
    virtual void InitContent() {}
    virtual void DismissScreen();  // it leaves the queue now, and begins to go two frames later
    virtual bool CanContinue() { return true; }

    void LetGo();  // of its place in the queue, and of the invitations

private:
    void PlaceCanvas();

    std::vector<engine::Ref<Tweener>> m_loadingTweeners;
    bool m_skipTweenIn = false;
    engine::Ref<engine::Canvas> m_canvas;

    bool m_dismissed = false;
    int m_dismissCountdown = 0;  // frames
};

class LoadingScreenBootSequence : public LoadingScreen {
public:
    static void Describe(engine::TypeBuilder<LoadingScreenBootSequence>& type);

    void OnUpdate() override;

private:
    void InitContent() override;

    engine::Ref<engine::SceneObject> m_bootLogo;  // shown once the player has consented
};
