/*
 * Declares the loading screen for the way into a match: a LoadingScreen with its own content and
 * its own condition for going on. The base class calls InitContent while the screen is created,
 * but that only starts a routine, so the content may still be arriving over later frames.
 * CanContinue is asked through LoadingScreen::CanContinueAfterLoading, which the arena loader
 * polls in its Done state; as long as it returns false, the loader stays there.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/canvas/image.h"
#include "game/appflow/screens/loading_bar.h"
#include "game/appflow/screens/loading_screen.h"

// Covers the way into a match: a picture of the arena with a tip, or for beginners a hint on how to play.
class LoadingScreenIntoGame : public LoadingScreen {
public:
    static void Describe(engine::TypeBuilder<LoadingScreenIntoGame>& type);

    static constexpr const char* c_trainingBundle = "arena/training_level_loading_screens";

    struct ArenaLoadingSplashScreenMapping {
        static void Describe(engine::TypeBuilder<ArenaLoadingSplashScreenMapping>& type);

        std::string arenaEnvId;
        std::vector<std::string> splashScreenResources;  // by their names in a bundle
    };

    const std::vector<ArenaLoadingSplashScreenMapping>& Mappings() const { return m_arenaLoadingSpriteMappings; }
    const std::string& SpecialLoadingScreenIdToTest() const { return m_specialLoadingScreenIdToTest; }

    void OnUpdate() override;
    void OnDestroyed() override;

private:
    struct Picture {
        std::string bundle;
        std::string asset;
    };

    // Runs inside the base class's OnCreated, before the tweeners play and the object leaves its
    // parent. Work that has to wait for something belongs in the routine.
    void InitContent() override { StartRoutine(InitContentRoutine()); }
    bool CanContinue() override;

    engine::Routine InitContentRoutine();
    void ShowSpecialScreen(const std::string& id);
    Picture ChoosePicture() const;
    engine::Routine LoadPicture(Picture picture);
    void CropPicture();

    std::string m_specialLoadingScreenIdToTest;
    std::string m_ftueLoadingScreenResource;  // also for an arena without a picture
    engine::Ref<engine::SceneObject> m_loadingTipPanel, m_specialLoadingScreenContainer, m_tapToContinueObject;
    engine::Ref<engine::RawImage> m_loadingImage;
    engine::Ref<Tweener> m_spinnerTweener, m_tapToContinueTweener, m_backingTweener;
    std::vector<ArenaLoadingSplashScreenMapping> m_arenaLoadingSpriteMappings;
    engine::Ref<LoadingBar> m_opponentLoadingBar;
    std::string m_audioOnSpecialContinue;

    bool m_requiresTapToContinue = false;
    bool m_shownTapToContinue = false;
    bool m_hasTapped = false;
    engine::Ref<engine::SceneObject> m_contentTemplateInstance;
};
