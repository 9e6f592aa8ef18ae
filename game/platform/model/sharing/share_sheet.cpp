/*
 * Shares by way of the clipboard and the gallery, then tells the player by a dialog what happened.
 * The text is copied first, so it is on the clipboard even if the picture cannot be saved. Without
 * a file the work ends there; otherwise the dialog waits for the gallery's answer.
 */
#include "game/platform/model/sharing/share_sheet.h"

#include "engine/device/data_folder.h"
#include "engine/window/clipboard.h"
#include "game/ui/standard_dialogs/ask.h"
#include "services/gallery.h"

void ShareSheet::Open(const Content& content) {
    if (!content.text.empty()) engine::Clipboard::SetText(content.text);
    if (content.file.empty()) {
        Ask({.title = "STR_SHARED_TITLE", .body = "STR_SHARED_TEXT", .buttons = {Yes("STR_OK")}});
        return;
    }
    // Captures a copied flag, not a reference to content, so it stays valid however late it is
    // called.
    const auto onSaved = [hasText = !content.text.empty()](const std::optional<std::filesystem::path>& saved) {
        if (!saved) {
            Ask({.title = "STR_AR_CAMERAPERMISSION_TITLE",
                 .body = "STR_MEDIA_PERMISSION_BODY",
                 .buttons = {Yes("STR_OK")}});
            return;
        }
        Ask({.title = "STR_SHARED_TITLE",
             .body = {hasText ? "STR_SHARED_PHOTO_AND_TEXT" : "STR_PHOTO_SAVED_BODY", Words(saved->string())},
             .buttons = {Yes("STR_OK")}});
    };
    // Without a title the file's own name serves, so "battle.png" is saved as "battle".
    services::Gallery::Get().Save(content.title.empty() ? content.file.stem().string() : content.title,
                                  content.file.extension(), engine::ReadFile(content.file).value_or(""), onSaved);
}
