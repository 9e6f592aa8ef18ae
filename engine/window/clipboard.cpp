/*
 * Copies text to the process and, once SDL's video runs, to the system as well; reading picks one
 * of the two.
 */
#include "engine/window/clipboard.h"

#include <SDL.h>

#include <memory>

#include "engine/base/process_state.h"

namespace engine {
namespace {

struct OwnClipboard {
    std::string text;
};

}  // namespace

void Clipboard::SetText(const std::string& text) {
    ProcessState<OwnClipboard>().text = text;
    if (SDL_WasInit(SDL_INIT_VIDEO) != 0) SDL_SetClipboardText(text.c_str());
}

std::string Clipboard::Text() {
    if (SDL_WasInit(SDL_INIT_VIDEO) == 0) return ProcessState<OwnClipboard>().text;
    // SDL allocates this text, so it goes back through SDL_free after the result is copied.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

}  // namespace engine
