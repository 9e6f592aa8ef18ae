/*
 * Stages one scene or template by itself and runs the frames by hand until it has settled. Open
 * comes first: it sets the screen size, makes the root, starts the core and the language, and
 * brings in backdrop and dialogs. Show then takes its name as a scene if there is one, else as a
 * template's path, and ends with Settle.
 */
#include "game/client/gallery/stage.h"

#include "engine/canvas/canvas.h"
#include "engine/device/device.h"
#include "engine/objects/scene.h"
#include "engine/time/loop.h"
#include "game/core/services/core.h"
#include "game/ui/dialogs/dialog_displayer.h"
#include "game/ui/panels/panel.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/skin/root.h"

namespace {

constexpr double c_stageFrame = 1.0 / 30;

// "ui/canvas" is tried as it stands, then as "resources/ui/canvas". An asset of another type
// counts as not found, since the cast gives null.
const engine::SceneObject& StagedTemplate(const std::string& path) {
    for (const std::string& place : {path, "resources/" + path}) {
        if (const auto* const found = dynamic_cast<engine::SceneObject*>(engine::Content::Load(place))) return *found;
    }
    throw engine::Error("there is no scene or template \"" + path + "\"");
}

void StageTemplate(const engine::SceneObject& original) {
    const bool hasCanvas = original.GetComponent<engine::Canvas>();
    // A template with a canvas of its own is made without a parent; others are put under a fresh
    // one.
    engine::SceneObject* const canvas = hasCanvas ? nullptr : &engine::Instantiate(StagedTemplate("ui/canvas"));
    engine::SceneObject& shown = engine::Instantiate(original, canvas);
    shown.SetActive(true);
    if (auto* const panel = shown.GetComponent<UIPanel>()) panel->TweenPanelIn();
}

// Nobody else is there to ask for a screen in a scene of its own.
void StageLoneScreen(const engine::Scene& scene) {
    if (ScreenManager::Instance()) return;
    for (const engine::Ref<engine::SceneObject>& root : scene.Roots()) {
        // Screens that are switched off count too. The first root that has one ends the search.
        if (auto* const screen = root->GetComponentBelow<BaseScreen>(engine::Inactive::Include)) {
            return screen->TweenIn({}, false);
        }
    }
}

}  // namespace

void UIStage::Open(QM::Language language, int screenWidth, int screenHeight) {
    engine::Device::Current().screenWidth = screenWidth;
    engine::Device::Current().screenHeight = screenHeight;
    UIRoot::MakeIfMissing();
    QM::Core::Init();
    QM::Languages::SetCurrentLanguage(language);
    engine::Instantiate(StagedTemplate("ui/backdrop"));
    if (!engine::Scenes::Exists("Dialogs")) return;
    engine::Scenes::Load("Dialogs", engine::LoadSceneMode::Additive);
    engine::Loop::RunFrame(c_stageFrame);
    DialogDisplayer::Instance()->SetStopOperations(false);
}

void UIStage::Show(const std::string& name) {
    if (engine::Scenes::Exists(name)) {
        engine::Scenes::Load(name, engine::LoadSceneMode::Additive);
        // One frame lets the loaded scene start before its screen is looked for.
        engine::Loop::RunFrame(c_stageFrame);
        StageLoneScreen(*engine::Scenes::Find(name));
    } else {
        StageTemplate(StagedTemplate(name));
    }
    Settle();
}

void UIStage::Settle() {
    // At 1/30 of a second each, 60 frames make two seconds; a longer tween is still under way
    // afterwards.
    constexpr int c_frames = 60;
    for (int frame = 0; frame < c_frames; ++frame) engine::Loop::RunFrame(c_stageFrame);
}
