#include "game/platform/model/sharing/share_sheet.h"

#include "engine/window/clipboard.h"

void ShareSheet::Open(const Content& content) {
    engine::Clipboard::SetText(content.text);
}
