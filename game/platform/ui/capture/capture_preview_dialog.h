#pragma once

#include <vector>

#include "engine/canvas/image.h"
#include "game/ui/dialogs/dialog.h"

using DialogInstance_CapturePreview =
    DialogInstance<class UIDialog_CapturePreview, class DialogDefinition_CapturePreview>;

// Shows a photo and asks what to do with it: "cancel", "save" or "share".
class DialogDefinition_CapturePreview : public DialogDefinition_Base<DialogInstance_CapturePreview> {
public:
    DialogDefinition_CapturePreview(engine::Ref<engine::Texture> previewImage, bool horizontalImage)
        : PreviewImage(previewImage), HorizontalImage(horizontalImage) {}

    engine::Ref<engine::Texture> PreviewImage;
    bool HorizontalImage;
};

class UIDialog_CapturePreview : public UIDialogOf<DialogDefinition_CapturePreview> {
public:
    static void Describe(engine::TypeBuilder<UIDialog_CapturePreview>& type);
    using Displays = std::vector<engine::Ref<engine::RawImage>>;

    void OnCancelPressed();
    void OnSharePressed() { CloseSelfIfVisible("share"); }
    void OnSavePressed();  // asks for the device's leave first; without it the dialog stays

    engine::Texture* GetPreviewImage() const { return m_previewImage.Get(); }
    const Displays& GetImageDisplayComponent() const;  // those of this picture's shape

private:
    void Fill(const DialogDefinition_CapturePreview& photo) override;
    void FinishSave();

    Displays m_imageDisplayComponentHorizontal, m_imageDisplayComponentVertical;
    engine::Ref<engine::Texture> m_previewImage;
    bool m_isHorizontal = true;
    bool m_checkingForPermission = false;
};
