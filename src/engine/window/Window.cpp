#include "engine/window/Window.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <cstdlib>
#include <memory>

#include "engine/device/Device.h"
#include "engine/frame/FrameLoop.h"
#include "engine/screen/Display.h"
#include "engine/view/DisplaySettings.h"
#include "engine/view/Texture.h"
#include "engine/window/DriverMemory.h"
#include "engine/window/Painter.h"
#include "engine/window/WindowEvents.h"
#include "foundation/files/Files.h"
#include "foundation/logging/Log.h"

namespace qorv {

namespace {

LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("Window", LogLevel::All);
  return channel;
}

struct Opened {
  SDL_Window* window = nullptr;
  SDL_GLContext context = nullptr;
  bool hidden = false;
  int verticalSync = -1;
  std::unique_ptr<Painter> painter;

  ~Opened() {
    painter.reset();
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};
std::unique_ptr<Opened> s_opened;
bool s_isDrawing = true;

bool HasDisplay() {
  const std::string driver = SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy";
}

// Enlarges the window to two thirds of the display's height, because it would be tiny on high-resolution displays. If
// the display is smaller than the window, reduces it.
void FitDisplay(int& a_width, int& a_height) {
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(0, &room) != 0) return;
  const int height = std::min({std::max(a_height, room.h * 2 / 3), room.h, room.w * a_height / a_width});
  a_width = height * a_width / a_height;
  a_height = height;
}

void TellDisplay() {
  DisplayFacts facts = Display::Facts();
  SDL_GL_GetDrawableSize(s_opened->window, &facts.width, &facts.height);
  const int display = std::max(SDL_GetWindowDisplayIndex(s_opened->window), 0);
  float dots = 0;
  if (SDL_GetDisplayDPI(display, nullptr, &dots, nullptr) == 0 && dots > 0) facts.dotsPerInch = dots;
  SDL_DisplayMode mode;
  if (SDL_GetDesktopDisplayMode(display, &mode) == 0) {
    facts.resolutionWidth = mode.w;
    facts.resolutionHeight = mode.h;
    if (mode.refresh_rate > 0) facts.refreshRate = mode.refresh_rate;
  }
  facts.orientation = facts.width >= facts.height ? Orientation::LandscapeLeft : Orientation::Portrait;
  Display::Set(facts);
}

void FollowSettings() {
  if (s_opened->verticalSync != DisplaySettings::VerticalSync()) {
    s_opened->verticalSync = DisplaySettings::VerticalSync();
    SDL_GL_SetSwapInterval(s_opened->hidden ? 0 : s_opened->verticalSync);
  }
  const bool maySleep = DisplaySettings::MaySleep() || FrameLoop::Paused();
  if (maySleep != (SDL_IsScreenSaverEnabled() == SDL_TRUE)) {
    (maySleep ? SDL_EnableScreenSaver : SDL_DisableScreenSaver)();
  }
}

void TakeEvents() {
  if (s_opened && WindowEvents::Take(s_opened->window)) TellDisplay();
}

void WaitForEvents() {
  // SDL_WaitEventTimeout leaves the event in the queue. The timeout is needed because the system may quit the program
  // without an event.
  if (s_opened) SDL_WaitEventTimeout(nullptr, 500);
  TakeEvents();
}

void DrawFrame() {
  if (!s_opened) return;
  if (!s_isDrawing) return s_opened->painter->UpdateCopies();
  FollowSettings();
  s_opened->painter->Draw(Display::Width(), Display::Height());
  if (s_opened->hidden) return;
  s_opened->painter->Show();
  SDL_GL_SwapWindow(s_opened->window);
}

// Called by Xlib if the X server has ended, usually because the player logs out. Must not return or use the display.
int SaveAndExit(void* /*a_display*/) {
  static_cast<void>(s_opened.release());
  FrameLoop::Quit();
  FrameLoop::Run(0);
  std::_Exit(0);
}

}  // namespace

bool Window::Open(int a_width, int a_height, const std::string& a_title, bool a_hidden, std::string& a_fault,
                  bool a_fitsDisplay) {
  if (s_opened && s_opened->hidden == a_hidden) {
    SDL_SetWindowTitle(s_opened->window, a_title.c_str());
    SDL_SetWindowSize(s_opened->window, a_width, a_height);
    return TellDisplay(), true;
  }
  Close();
  const DriverMemory unchecked;
  // Requesting a video driver that is not available prints warnings.
  if (!std::getenv("WAYLAND_DISPLAY")) SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,offscreen");
  SDL_SetHint(SDL_HINT_APP_NAME, "Qorv");  // shown in the desktop's energy settings
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return a_fault = SDL_GetError(), false;
  auto opened = std::make_unique<Opened>();
  if (!a_hidden && !HasDisplay()) return a_fault = c_noDisplay, false;

  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  const Uint32 flags =
      SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | (a_hidden ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE);
  opened->hidden = a_hidden;
  if (a_fitsDisplay) FitDisplay(a_width, a_height);
  opened->window =
      SDL_CreateWindow(a_title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, a_width, a_height, flags);
  if (opened->window) opened->context = SDL_GL_CreateContext(opened->window);
  if (!opened->context) return a_fault = SDL_GetError(), false;
  DriverMemory::KeepLoaded();
  // Found by name, because SDL may use another driver, and Xlib's header defines macros such as None.
  using Handler = int (*)(void*);
  const auto setHandler = reinterpret_cast<Handler (*)(Handler)>(::dlsym(RTLD_DEFAULT, "XSetIOErrorHandler"));
  if (setHandler) setHandler(&SaveAndExit);

  opened->painter = std::make_unique<Painter>();
  Texture::DecodeInBackground();
  s_opened = std::move(opened);
  static const bool registered = [] {
    constexpr int c_afterPosted = 90;
    FrameLoop::Register(FrameLoop::Phase::Inbox, &TakeEvents, c_afterPosted);
    FrameLoop::Register(FrameLoop::Phase::Drawing, &DrawFrame);
    FrameLoop::Register(FrameLoop::Phase::Closing, &Window::Close);
    return true;
  }();
  (void)registered;
  TellDisplay();
  Device::SetHasPlayer(!a_hidden);
  if (a_hidden) return true;
  // Only for visible windows: these follow the refresh rate of the display, and their events wake the program.
  [[maybe_unused]] static const bool awaited = FrameLoop::Register(FrameLoop::Phase::Asleep, &WaitForEvents);
  SDL_StartTextInput();
  return true;
}

void Window::BringToFront() {
  if (!s_opened) return;
  // Otherwise, SDL_RestoreWindow would reduce a maximized window.
  if (SDL_GetWindowFlags(s_opened->window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(s_opened->window);
  SDL_RaiseWindow(s_opened->window);
}

void Window::ShowError(const std::string& a_title, const std::string& a_text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, a_title.c_str(), a_text.c_str(), nullptr);
}

void Window::SetDrawing(bool a_isOn) {
  s_isDrawing = a_isOn;
}

void Window::Close() {
  Device::SetHasPlayer(false);
  s_opened.reset();
}

PixelRows Window::Screenshot() {
  return s_opened ? s_opened->painter->Screenshot() : PixelRows();
}

bool Window::Screenshot(const std::string& a_file) {
  const PixelRows picture = Screenshot();
  if (picture.pixels.empty()) return false;
  try {
    Files::Replace(a_file, PictureFile::WritePng(picture));
  } catch (const FileError& fault) {
    log::Final(SubSys().Error() + "cannot write the screenshot: " + fault.what());
    return false;
  }
  return true;
}

int Window::DrawCalls() {
  return s_opened ? s_opened->painter->DrawCalls() : 0;
}
size_t Window::Copies() {
  return s_opened ? s_opened->painter->Copies() : 0;
}

}  // namespace qorv
