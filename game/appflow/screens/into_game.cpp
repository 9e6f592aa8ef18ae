/*
 * Fills the screen before a match with either a special prefab or a picture that suits the arena.
 * InitContentRoutine makes that choice once. A picture comes in by a routine of its own, since its
 * bundle has to load first, and is cropped again in each update to follow the shape of the screen.
 * CanContinue holds the screen for a tap where one is required.
 */
#include "game/appflow/screens/into_game.h"

#include <algorithm>

#include "engine/canvas/rect_transform.h"
#include "engine/content/content.h"
#include "engine/device/input.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/screens/indicators.h"
#include "game/audio/playback/audio_controller.h"
#include "game/core/services/tutorial_progress.h"
#include "game/core/services/tutorial_sets.h"
#include "game/core/utilities/presentation_random.h"
#include "game/match/flow/game_manager.h"

void LoadingScreenIntoGame::ArenaLoadingSplashScreenMapping::Describe(
    engine::TypeBuilder<ArenaLoadingSplashScreenMapping>& type) {
    type.Record("ArenaLoadingSplashScreenMapping");
    ENGINE_FIELDS(arenaEnvId, splashScreenResources);
}

void LoadingScreenIntoGame::Describe(engine::TypeBuilder<LoadingScreenIntoGame>& type) {
    type.Class<LoadingScreen>("LoadingScreenIntoGame");
    ENGINE_FIELDS(m_specialLoadingScreenIdToTest, m_ftueLoadingScreenResource, m_loadingTipPanel,
                  m_specialLoadingScreenContainer, m_loadingImage, m_tapToContinueObject, m_spinnerTweener,
                  m_tapToContinueTweener, m_backingTweener, m_arenaLoadingSpriteMappings, m_opponentLoadingBar,
                  m_audioOnSpecialContinue);
}

engine::Routine LoadingScreenIntoGame::InitContentRoutine() {
    m_opponentLoadingBar->Init();
    m_tapToContinueObject->SetActive(false);
    // The choice below waits until the content manager exists.
    co_await engine::Until([] { return BundledContentManager::IsInstanceCreated(); });

    const std::string special = GameManager::Instance()->GetSpecialFTUELoadingScreenId();
    if (special.empty()) {
        // Started and not awaited, so the spinner below begins while the bundle is still loading.
        StartRoutine(LoadPicture(ChoosePicture()));
    } else {
        ShowSpecialScreen(special);
    }
    m_spinnerTweener->Play(Tweener::Direction::Forward);
    m_backingTweener->Skip(Tweener::Direction::Forward);
}

void LoadingScreenIntoGame::ShowSpecialScreen(const std::string& id) {
    m_loadingImage->sceneObject().SetActive(false);
    m_loadingTipPanel->SetActive(false);
    m_specialLoadingScreenContainer->SetActive(true);
    // If no such prefab exists the container stays empty, but the question about the tap is still
    // asked.
    if (const auto* const original = engine::Resources::Load<engine::SceneObject>("Prefabs/" + id)) {
        m_contentTemplateInstance = engine::Instantiate(*original, m_specialLoadingScreenContainer.Get());
        // Puts the prefab before whatever the container already holds.
        m_contentTemplateInstance->SetSiblingIndex(0);
    }
    // Asked only for a special screen; the way through LoadPicture does not touch this field.
    m_requiresTapToContinue = GameManager::Instance()->LoadingScreenRequiresTapToContinue();
}

// The training picture serves before the first battle is complete, for an arena without pictures,
// and for a picture whose bundle is not known.
LoadingScreenIntoGame::Picture LoadingScreenIntoGame::ChoosePicture() const {
    const Picture training{c_trainingBundle, m_ftueLoadingScreenResource};
    if (!TutorialProgress::Get().IsSetComplete(TutorialSets::c_firstBattle)) return training;

    for (const auto& [environment, pictures] : m_arenaLoadingSpriteMappings) {
        // An entry without pictures is passed over, so a later one for the same environment can
        // still be used.
        if (environment != GameManager::Instance()->GetArenaEnvironmentId() || pictures.empty()) continue;
        const int chosen = QM::PresentationRandom().Range(0, static_cast<int>(pictures.size()));
        const std::string& asset = pictures[static_cast<std::size_t>(chosen)];
        const std::string bundle = BundleContents::Instance()->GetLoadingScreenBundleFromAsset(asset);
        return bundle.empty() ? training : Picture{bundle, asset};
    }
    return training;
}

// The bundle is not given back here: it is one of those that the front end unloads.
engine::Routine LoadingScreenIntoGame::LoadPicture(Picture picture) {
    // The picture is taken by value because the routine outlives the call that started it. The
    // wait below refers to that copy, which lives as long as the routine.
    AssetBundles::AssetBundleManager::LoadAssetBundle(picture.bundle);
    // Hidden until the texture is there, so that the image is not seen without its picture.
    m_loadingImage->sceneObject().SetActive(false);
    co_await engine::Until([&] { return AssetBundles::AssetBundleManager::IsAssetBundleLoaded(picture.bundle); });

    m_specialLoadingScreenContainer->SetActive(false);
    m_loadingImage->SetTexture(
        AssetBundles::AssetBundleManager::LoadAssetSync<engine::Texture>(picture.bundle, picture.asset));
    m_loadingImage->sceneObject().SetActive(true);
    m_loadingTipPanel->SetActive(LoadingTip::AreTipsShown());
    // Cropped at once, without waiting for the next update.
    CropPicture();
}

void LoadingScreenIntoGame::OnUpdate() {
    LoadingScreen::OnUpdate();
    CropPicture();
}

// It fills a screen of any shape with its middle.
void LoadingScreenIntoGame::CropPicture() {
    const engine::Texture* const picture = m_loadingImage->GetTexture();
    const engine::Rect frame = m_loadingImage->rectTransform().GetRect();
    // A special screen may have no picture, and a frame without width or height would spoil the
    // divisions below.
    if (!picture || frame.width <= 0 || frame.height <= 0) return;
    // The frame's shape divided by the picture's. A frame of 1600 by 900 and a square picture give
    // 1.78: the full width is used and 0.5625 of the height, starting at 0.21875. A frame of 900
    // by 1600 gives 0.5625 and cuts the sides in the same way.
    const float stretch =
        frame.width / frame.height * static_cast<float>(picture->Height()) / static_cast<float>(picture->Width());
    const float width = std::min(stretch, 1.0f), height = std::min(1 / stretch, 1.0f);
    m_loadingImage->SetUvRect({(1 - width) / 2, (1 - height) / 2, width, height});
}

bool LoadingScreenIntoGame::CanContinue() {
    if (!m_requiresTapToContinue) return true;
    // The exchange makes the change from spinner to prompt happen only on the first call.
    if (!std::exchange(m_shownTapToContinue, true)) {
        m_spinnerTweener->PlayReverse();
        m_tapToContinueObject->SetActive(true);
        m_tapToContinueTweener->Play(Tweener::Direction::Forward);
    }
    if (engine::Input::PointerPressed()) {
        AudioController::Play(m_audioOnSpecialContinue);
        // Remembered, so that later calls still return true when the press is over.
        m_hasTapped = true;
    }
    return m_hasTapped;
}

void LoadingScreenIntoGame::OnDestroyed() {
    LetGo();
    engine::Destroy(m_contentTemplateInstance.Get());
    // Lets go of the texture, which belongs to a bundle that is unloaded elsewhere. The image
    // itself may already be gone, hence the check.
    if (m_loadingImage) m_loadingImage->SetTexture(nullptr);
}
