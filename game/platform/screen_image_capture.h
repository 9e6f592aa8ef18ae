#pragma once

#include "game/core/services/installed.h"

// Takes a picture of the screen for the player.
class ScreenImageCapture : public QM::Installed<ScreenImageCapture> {
public:
    virtual ~ScreenImageCapture() = default;

    virtual void OnCaptureScreenPressed() {}
};
