#include "engine/window/window.h"

#define SDL_MAIN_HANDLED
#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/process_state.h"
#include "engine/device/device.h"
#include "engine/device/input.h"
#include "engine/device/other_starts.h"
#include "engine/shown/pictures/texture.h"
#include "engine/sound/audio_output.h"
#include "engine/time/loop.h"
#include "engine/window/frame_views.h"
#include "engine/window/gl_renderer.h"
#include "engine/window/window_events.h"

namespace engine {
namespace {

[[noreturn]] void Fail(const char* what) {
    throw Error(std::string(what) + ": " + SDL_GetError());
}

bool IsSoftware(const std::string& renderer) {
    constexpr const char* c_signs[] = {"llvmpipe", "softpipe", "swrast", "Software", "SwiftShader"};
    return std::ranges::any_of(c_signs, [&](const char* sign) { return renderer.find(sign) != std::string::npos; });
}

// An error of the X server, such as for a machine without an OpenGL driver, would end the process on the spot. Ignored,
// it comes back as a call that failed, and the player is told what is missing.
void SurviveX() {
    using Handler = int (*)(void* display, void* error);
    const auto setHandler = reinterpret_cast<Handler (*)(Handler)>(::dlsym(RTLD_DEFAULT, "XSetErrorHandler"));
    if (setHandler) setHandler([](void*, void*) { return 0; });
}

// SDL's part in the video of this process.
class Video {
public:
    explicit Video(bool offscreen) {
        SDL_SetMainReady();
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");                  // a finger is a finger, and no mouse as well
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");  // the desktop keeps its effects
        SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
        if (offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
        if (!offscreen) SurviveX();
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("there is no way to draw");
        SDL_StopTextInput();  // on from the start, but nobody writes yet
    }
    ~Video() {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        SDL_ResetHint(SDL_HINT_VIDEODRIVER);
    }
    Video(const Video&) = delete;
    Video& operator=(const Video&) = delete;
};

class GlWindow final : public FrameRenderer {
public:
    explicit GlWindow(const WindowOptions& options)
        : m_video(options.offscreen),
          m_window(MakeWindow(options)),
          m_context(MakeContext()),
          m_offscreen(options.offscreen) {
        if (!m_offscreen) Furnish();
        TellDevice();
        m_renderer = std::make_unique<GlRenderer>();
    }

    void RunFrame() {
        if (IsSeen()) DrawFrame();
        ObeySleep();
        ObeyVerticalSync();
        ObeyWriting();
        ReadEvents();
    }

    void Draw(std::span<const DrawnView> views) override {
        m_renderer->Draw(views);
        m_offscreen ? glFinish() : Show();
    }

    void Blit(const Texture* from, const Texture* to, const Material* material, int pass) override {
        m_renderer->Blit(from, to, material, pass);
    }

    void Prepare(const Rehearsed& what) override { m_renderer->Prepare(what); }
    void ForgetUndrawn() override { m_renderer->ForgetUndrawn(); }

    void AskForAttention() const {
        if (HasFocus()) return;
        SDL_ShowWindow(m_window.get());  // from the taskbar, where nothing can be raised
        SDL_RaiseWindow(m_window.get());
        SDL_FlashWindow(m_window.get(), SDL_FLASH_UNTIL_FOCUSED);  // where a desktop lets nobody take the focus
    }

    Picture TakePicture() {
        const FrameViews frame;
        m_renderer->Draw(frame.Views());
        return m_renderer->Read();
    }

private:
    using SdlWindow = std::unique_ptr<SDL_Window, decltype(&SDL_DestroyWindow)>;
    using SdlContext = std::unique_ptr<void, decltype(&SDL_GL_DeleteContext)>;

    static PixelSize FittingSize(const WindowOptions& options) {
        constexpr int c_titleBar = 40;
        constexpr int c_linesAStep = 1000;  // X11 counts pixels, of which a fine screen has more and not a larger one
        SDL_Rect usable{};
        if (SDL_GetDisplayUsableBounds(0, &usable) != 0) return {options.width, options.height};
        const int steps = std::min(usable.h / c_linesAStep, usable.w / options.width);
        const int times = options.growsWithScreen ? std::max(1, steps) : 1;
        return {std::min(options.width * times, usable.w), std::min(options.height * times, usable.h - c_titleBar)};
    }

    static SdlWindow MakeWindow(const WindowOptions& options) {
        constexpr std::pair<SDL_GLattr, int> c_wishes[] = {
            {SDL_GL_CONTEXT_MAJOR_VERSION, 3},
            {SDL_GL_CONTEXT_MINOR_VERSION, 3},
            {SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE},
            {SDL_GL_DEPTH_SIZE, 0},  // frames are drawn elsewhere, and only stretched over it
        };
        for (const auto& [name, value] : c_wishes) SDL_GL_SetAttribute(name, value);
        const PixelSize size = options.offscreen ? PixelSize{options.width, options.height} : FittingSize(options);
        SDL_Window* const window =
            SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.width,
                             size.height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        if (!window) Fail("the window can't be opened");
        // Only the desktop knows how much of the rest its title bar takes. Wayland refuses one that is made maximised.
        if (size.width < options.width || size.height < options.height) SDL_MaximizeWindow(window);
        return {window, SDL_DestroyWindow};
    }

    SdlContext MakeContext() const {
        const SDL_GLContext context = SDL_GL_CreateContext(m_window.get());
        if (!context) Fail("there is no OpenGL 3.3");
        return {context, SDL_GL_DeleteContext};
    }

    void Furnish() const {
        SDL_SetWindowMinimumSize(m_window.get(), 320, 180);
        const Texture* const icon = Resources::Load<Texture>("WindowIcon");
        if (!icon) return;
        const auto [width, height, pixels] = icon->DrawnPixels();
        std::vector<Color32> fromTheTop;
        for (int row = height - 1; row >= 0; --row) {
            std::ranges::copy(pixels.subspan(row * width, width), std::back_inserter(fromTheTop));
        }
        SDL_Surface* const surface =
            SDL_CreateRGBSurfaceWithFormatFrom(fromTheTop.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
        SDL_SetWindowIcon(m_window.get(), surface);
        SDL_FreeSurface(surface);
    }

    void TellDevice() const {
        const auto text = [](GLenum name) { return std::string(reinterpret_cast<const char*>(glGetString(name))); };
        Device& device = Device::Current();
        device.graphicsApi = "OpenGL";
        device.graphicsName = text(GL_RENDERER);
        device.drawsInSoftware = IsSoftware(device.graphicsName);
        device.graphicsVendor = text(GL_VENDOR);
        device.graphicsVersion = text(GL_VERSION);
        device.supports3DTextures = device.supports2DArrayTextures = true;
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &device.maxTextureSize);
        const int display = SDL_GetWindowDisplayIndex(m_window.get());
        SDL_DisplayMode mode{};
        if (SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0)
            device.refreshRate = mode.refresh_rate;
        if (float dpi = 0; SDL_GetDisplayDPI(display, &dpi, nullptr, nullptr) == 0 && dpi > 0) device.dpi = dpi;
        TellSize(*m_window);
        InputSource::SetTouchSupported(SDL_GetNumTouchDevices() > 0);
    }

    bool IsSeen() const {
        // Of one that was maximised, SDL sometimes says only that it is hidden.
        constexpr Uint32 c_unseen = SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN;
        return m_offscreen || (SDL_GetWindowFlags(m_window.get()) & c_unseen) == 0;
    }

    void Show() {
        m_renderer->StretchOverWindow(PictureIn(*m_window));
        SDL_GL_SwapWindow(m_window.get());
    }

    // Whoever minimised the game does something else, or nothing: then his screen may sleep.
    void ObeySleep() const {
        const bool staysAwake = Device::Current().screenNeverSleeps && IsSeen();
        if (staysAwake != (SDL_IsScreenSaverEnabled() == SDL_TRUE)) return;
        staysAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    }

    void ObeyVerticalSync() {
        const bool wanted = Device::Current().verticalSync;
        if (std::exchange(m_verticalSync, wanted) != wanted) SDL_GL_SetSwapInterval(wanted ? 1 : 0);
    }

    // An input method gets the keys while somebody writes, and lays its suggestions beside the caret.
    void ObeyWriting() {
        const std::optional<Rect>& caret = InputSource::AskedForText();
        if (caret && std::exchange(m_caret, caret) != caret) {
            const SDL_Rect place = InWindow(*caret, *m_window);
            SDL_SetTextInputRect(&place);
        }
        if (caret.has_value() == (SDL_IsTextInputActive() == SDL_TRUE)) return;
        if (!caret) {
            InputSource::Compose({});
            return SDL_StopTextInput();
        }
        SDL_StartTextInput();
        // What an input method still says of the field before, such as a Korean syllable that this has kept already.
        SDL_PumpEvents();
        SDL_FlushEvents(SDL_TEXTEDITING, SDL_TEXTINPUT);
    }

    void ReadEvents() {
        constexpr int c_longestSleep = 250;  // milliseconds: what else can wake the game is no event
        for (SDL_Event event;;) {
            while (SDL_PollEvent(&event)) TellEvent(event, *m_window);
            if (!Rests()) return;
            SDL_WaitEventTimeout(nullptr, c_longestSleep);
        }
    }
    bool Rests() const {
        if (m_offscreen || Device::Current().runsInBackground || Loop::QuitRequested()) return false;
        return !HasFocus() && !OtherStarts::IsAnyWaiting();
    }
    bool HasFocus() const { return (SDL_GetWindowFlags(m_window.get()) & SDL_WINDOW_INPUT_FOCUS) != 0; }

    Video m_video;
    SdlWindow m_window;
    SdlContext m_context;
    bool m_offscreen;
    std::optional<bool> m_verticalSync;
    std::optional<Rect> m_caret;  // as the input method knows it
    std::unique_ptr<GlRenderer> m_renderer;
};

GlWindow* OpenWindow() {
    return dynamic_cast<GlWindow*>(&FrameRenderer::Current());
}

// Mesa reads it whenever a display is opened. What the game starts, such as a browser, shall not inherit it.
class SoftwareOnly {
public:
    SoftwareOnly() { ::setenv(c_name, "1", 1); }
    ~SoftwareOnly() { ::unsetenv(c_name); }
    SoftwareOnly(const SoftwareOnly&) = delete;
    SoftwareOnly& operator=(const SoftwareOnly&) = delete;
    static constexpr const char* c_name = "LIBGL_ALWAYS_SOFTWARE";
};

// Offscreen, SDL names a device, the first one unless it is told otherwise, and Mesa then draws on that whatever the
// environment says. The processors are a device of their own, behind the cards.
std::unique_ptr<GlWindow> MakeOffscreenOnOtherDevice(const WindowOptions& options) {
    constexpr const char* c_device = "SDL_HINT_EGL_DEVICE";
    constexpr int c_mostDevices = 8;
    std::unique_ptr<GlWindow> window;
    for (int device = 0; !window && device < c_mostDevices; ++device) {
        SDL_SetHint(c_device, std::to_string(device).c_str());
        try {
            window = std::make_unique<GlWindow>(options);
        } catch (const Error&) {  // the next one may do
        }
    }
    SDL_ResetHint(c_device);
    return window;
}

// The graphics cards of most small boards know no OpenGL 3.3: the processors draw there.
std::unique_ptr<GlWindow> MakeGlWindow(const WindowOptions& options) {
    try {
        return std::make_unique<GlWindow>(options);
    } catch (const Error&) {
        if (std::getenv(SoftwareOnly::c_name)) throw;
        const SoftwareOnly software;
        if (options.offscreen) {
            if (std::unique_ptr<GlWindow> window = MakeOffscreenOnOtherDevice(options)) return window;
            throw;
        }
        // An X server whose only client has just left begins anew, and answers nobody meanwhile.
        SDL_Delay(1000);
        return std::make_unique<GlWindow>(options);
    }
}

void RunWindow() {
    if (GlWindow* const window = OpenWindow()) window->RunFrame();
}

void JoinFrames() {
    struct Joined {
        bool done = false;
    };
    if (!std::exchange(ProcessState<Joined>().done, true)) Loop::Join(FrameStep::Draw, RunWindow);
}

}  // namespace

bool Window::HasDisplay() {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
    try {
        const Video video(false);
        const std::string_view driver = SDL_GetCurrentVideoDriver();
        return driver != "offscreen" && driver != "dummy";  // what SDL takes when a display doesn't answer
    } catch (const Error&) {
        return false;
    }
}

void Window::Open(const WindowOptions& options) {
    Close();
    FrameRenderer::SetCurrent(MakeGlWindow(options));
    JoinFrames();
    if (!options.offscreen && !AudioOutput::IsOpen()) AudioOutput::OpenDevice();
}

bool Window::IsOpen() {
    return OpenWindow() != nullptr;
}

void Window::Close() {
    if (IsOpen()) FrameRenderer::SetCurrent(nullptr);
}

void Window::AskForAttention() {
    if (const GlWindow* const window = OpenWindow()) window->AskForAttention();
}

void Window::ShowError(const std::string& error) {
    constexpr std::size_t c_lineLength = 60;  // the box doesn't break lines itself
    Close();
    std::string text = error;
    std::size_t begin = 0;
    while (text.size() - begin > c_lineLength) {
        const std::size_t space = text.rfind(' ', begin + c_lineLength);
        const std::size_t end = space != std::string::npos && space > begin ? space : text.find(' ', begin);
        if (end == std::string::npos) break;
        text[end] = '\n';
        begin = end + 1;
    }
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, WindowOptions().title.c_str(), text.c_str(), nullptr);
}

Picture Window::TakePicture() {
    GlWindow* const window = OpenWindow();
    if (!window) throw Error("there is no window to take a picture of");
    return window->TakePicture();
}

}  // namespace engine
