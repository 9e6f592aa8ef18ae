/*
 * Gives the toolbar's buttons a common base that decides on their use and look, with one subclass
 * for each action. A subclass adds its conditions through ShouldEnable and its action through
 * OnClicked, and may hide itself when it starts. The buttons hold little state of their own: most
 * answers are asked for anew from the recorder, the AR manager or the game manager.
 */
#pragma once

#include <optional>
#include <vector>

#include "engine/base/math.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/objects/component.h"
#include "game/platform/recording/screen_recording.h"
#include "game/platform/screen_image_capture.h"
#include "game/ui/input/buttons/button.h"

class HUDToolbar;

// A button of the toolbar. In each frame it decides whether it can be used.
class HUDToolbarButton : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDToolbarButton>& type);

    void Init(HUDToolbar& parent);
    // Blocks the button while a routine of the recorder runs. An override should combine its
    // conditions with this answer, or it loses that block.
    virtual bool ShouldEnable() const { return !ScreenRecording::IsRoutineRunning(); }
    virtual void OnClicked() {}

    // A subclass that overrides this has to call it, as HUDRecButton does, or its enabled state
    // freezes.
    void OnUpdate() override;

protected:
    void FoldAwayParentToolbar();
    float ToolbarFoldDuration() const;
    void SetColor(engine::Color baseCol, engine::Color btnCol);

private:
    // All of these fade together, to m_enabledAlpha or m_disabledAlpha.
    std::vector<engine::Ref<engine::CanvasGroup>> m_canvasGroups;
    engine::Ref<UIButton_Cor> m_internalButton;
    float m_enabledAlpha = 1;
    float m_disabledAlpha = 0.5f;
    engine::Ref<engine::Image> m_baseImage;
    engine::Ref<engine::Image> m_buttonImage;

    // The answer that was last applied. Empty means that none has been, which forces the next
    // update to write.
    std::optional<bool> m_latestState;
    // Empty until Init, and used without a check when the toolbar is folded.
    engine::Ref<HUDToolbar> m_parentToolbar;
};

// Asks the HUD to leave the match and does nothing on a click if there is no HUD.
class HUDExitButton : public HUDToolbarButton {
public:
    static void Describe(engine::TypeBuilder<HUDExitButton>& type);

    bool ShouldEnable() const override;
    void OnClicked() override;
};

class HUDArButton : public HUDToolbarButton {
public:
    static void Describe(engine::TypeBuilder<HUDArButton>& type);

    bool ShouldEnable() const override;
    void OnClicked() override;
};

// Shows or hides the surroundings of the arena on the table.
class HUDEnvButton : public HUDToolbarButton {
public:
    static void Describe(engine::TypeBuilder<HUDEnvButton>& type);

    bool ShouldEnable() const override;
    void OnClicked() override;
    void UpdateButtonVisibility();
    void OnStarted() override { UpdateButtonVisibility(); }
};

// Shows or hides the HUD of a replay on the table.
class HUDToggleButton : public HUDToolbarButton {
public:
    static void Describe(engine::TypeBuilder<HUDToggleButton>& type);

    void OnClicked() override;

    // The replay HUD may have been switched while this button was inactive, so the sprite is
    // chosen again each time it is enabled.
    void OnEnabled() override { RefreshSprite(); }
    void OnStarted() override;

private:
    void RefreshSprite();

    // When true, the button hides itself at the start of a match that is not a replay.
    bool m_replayModeOnly = true;
    engine::Ref<engine::Image> m_hudImage;
    engine::Ref<engine::Sprite> m_uiSpriteWhenActive;
    engine::Ref<engine::Sprite> m_uiSpriteWhenInactive;
};

// Takes a picture of a replay, but not while the screen is being recorded.
class HUDPhotoButton : public HUDToolbarButton {
public:
    static void Describe(engine::TypeBuilder<HUDPhotoButton>& type);

    bool ShouldEnable() const override;
    void OnClicked() override { ScreenImageCapture::Get().OnCaptureScreenPressed(); }

    void OnStarted() override;
};

// Chooses whether the microphone is on for the next recording. The recorder keeps the setting, and
// this class only shows it.
class HUDMicButton : public HUDToolbarButton {
public:
    static void Describe(engine::TypeBuilder<HUDMicButton>& type);

    bool ShouldEnable() const override;
    void OnClicked() override;

    void OnStarted() override;

private:
    void RefreshSprite();

    engine::Ref<engine::Image> m_micImage;
    engine::Ref<engine::Sprite> m_micSpriteWhenActive;
    engine::Ref<engine::Sprite> m_micSpriteWhenInactive;
};

// Records the screen, once the toolbar is out of the picture.
class HUDRecButton : public HUDToolbarButton {
public:
    static void Describe(engine::TypeBuilder<HUDRecButton>& type);

    bool ShouldEnable() const override;
    void OnClicked() override;

    void OnStarted() override;
    void OnUpdate() override;

private:
    // Seconds added to the toolbar's fold duration, so that recording does not begin in the very
    // moment the folding ends.
    static constexpr float c_recTimerBuffer = 0.25f;

    engine::Color m_idleColor;
    engine::Color m_idleColorButton;
    engine::Color m_recordingColor;
    engine::Color m_recordingColorButton;

    // Seconds until the recording starts, or empty when none is due. A plain 0 could not stand for
    // idle, because reaching 0 is what starts the recording.
    std::optional<float> m_recTimer;
};
