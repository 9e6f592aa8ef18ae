#pragma once

#include "engine/canvas/canvas.h"
#include "game/ar/model/ar_dialogs.h"
#include "game/ui/dialogs/dialog.h"

// The panels of augmented reality's dialogs. What they show is content; each tells it when it comes.

class UIDialog_ARInformation : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ARInformation>& type);
    void Setup(const DialogDefinition_Base<>& definition) override;

private:
    engine::Event<> OnSetup;
};

class UIDialog_ARFrontEndOptions : public UIDialog_ARInformation {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ARFrontEndOptions>& type);
};

class UIDialog_ARShareExperience : public UIDialog_ARInformation {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ARShareExperience>& type);
};

class UIDialog_ARUnitViewerInstructions : public UIDialog_ARInformation {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ARUnitViewerInstructions>& type);
};

// Once it is read, the unit follows.
class UIDialog_ARMocapInstructions : public UIDialog_ARInformation {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ARMocapInstructions>& type);
    void OnDismiss() override;
};

// The way to a local match. In the room it lies over the picture of the camera.
class UIDialog_ArLocalMultiplayer : public UIDialog_ARInformation {
public:
    static void Describe(engine::TypeBuilder<UIDialog_ArLocalMultiplayer>& type);

    void CloseDialog();  // not during a switch
    void ToggleDialogInARView(bool value);
    void ShowInRoom(bool inRoom);  // which nothing dims
    void RefreshButtons();
    void OnDismiss() override;

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnDestroyed() override;

private:
    engine::Ref<engine::Canvas> m_canvas;  // else the nearest one above
    engine::Event<> OnCloseDialog;
    engine::Ref<engine::Camera> m_originalCameraReference;
    engine::Event<bool>::Token m_visibility{};
};
