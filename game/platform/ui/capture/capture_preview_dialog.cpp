#include "game/platform/ui/capture/capture_preview_dialog.h"

#include <utility>

#include "game/appflow/consent/permission_handler.h"

void UIDialog_CapturePreview::Describe(engine::TypeBuilder<UIDialog_CapturePreview>& type) {
    type.Class<UIDialog>("UIDialog_CapturePreview");
    ENGINE_FIELDS(m_imageDisplayComponentHorizontal, m_imageDisplayComponentVertical);
    type.Operation("OnCancelPressed", &UIDialog_CapturePreview::OnCancelPressed);
    type.Operation("OnSharePressed", &UIDialog_CapturePreview::OnSharePressed);
    type.Operation("OnSavePressed", &UIDialog_CapturePreview::OnSavePressed);
}

void UIDialog_CapturePreview::Fill(const DialogDefinition_CapturePreview& photo) {
    m_previewImage = photo.PreviewImage;
    m_isHorizontal = photo.HorizontalImage;
    for (const Displays* const displays : {&m_imageDisplayComponentHorizontal, &m_imageDisplayComponentVertical}) {
        for (const engine::Ref<engine::RawImage>& display : *displays) {
            display->SetTexture(m_previewImage);
            display->SetEnabled(displays == &GetImageDisplayComponent());
        }
    }
}

const UIDialog_CapturePreview::Displays& UIDialog_CapturePreview::GetImageDisplayComponent() const {
    return m_isHorizontal ? m_imageDisplayComponentHorizontal : m_imageDisplayComponentVertical;
}

void UIDialog_CapturePreview::OnCancelPressed() {
    m_checkingForPermission = false;
    CloseSelfIfVisible("cancel");
}

void UIDialog_CapturePreview::OnSavePressed() {
    if (std::exchange(m_checkingForPermission, true)) return;
    if (PermissionHandler::HavePermission(PermissionHandler::c_writeStorage)) return FinishSave();
    const engine::Ref<PermissionHandler> handler = PermissionHandler::Instance();
    handler->SetTitleAndBodyText(false, "STR_PERMISSIONS_GOOGLE_TITLE", "STR_PERMISSIONS_GOOGLE_SAVE");
    handler->CheckForPermission(PermissionHandler::c_writeStorage, [self = engine::Ref(this)] {
        if (self) self->FinishSave();
    });
}

void UIDialog_CapturePreview::FinishSave() {
    m_checkingForPermission = false;
    if (PermissionHandler::HavePermission(PermissionHandler::c_writeStorage)) CloseSelfIfVisible("save");
}
