#include "engine/window/window_browser.h"

#include <SDL.h>

#include <string_view>

namespace engine {

bool ShowInBrowser(const std::string& address) {
    const char* const driver = SDL_WasInit(SDL_INIT_VIDEO) != 0 ? SDL_GetCurrentVideoDriver() : nullptr;
    if (!driver || driver == std::string_view("offscreen") || driver == std::string_view("dummy")) return false;
    return SDL_OpenURL(address.c_str()) == 0;
}

}  // namespace engine
