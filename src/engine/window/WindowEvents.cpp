#include "engine/window/WindowEvents.h"

#include <SDL.h>

#include "engine/frame/FrameLoop.h"
#include "engine/screen/Display.h"
#include "engine/screen/Input.h"
#include "engine/screen/ScreenRect.h"
#include "engine/screen/TextInput.h"

namespace qorv {

namespace {

KeyCode CodeOf(SDL_Keycode a_key) {
  switch (a_key) {
    case SDLK_RETURN:
      return KeyCode::Return;
    case SDLK_KP_ENTER:
      return KeyCode::KeypadEnter;
    case SDLK_LSHIFT:
      return KeyCode::LeftShift;
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return KeyCode::Escape;
    case SDLK_BACKSPACE:
      return KeyCode::Backspace;
    case SDLK_DELETE:
      return KeyCode::Delete;
    case SDLK_LEFT:
      return KeyCode::Left;
    case SDLK_RIGHT:
      return KeyCode::Right;
    case SDLK_UP:
      return KeyCode::Up;
    case SDLK_DOWN:
      return KeyCode::Down;
    case SDLK_HOME:
      return KeyCode::Home;
    case SDLK_END:
      return KeyCode::End;
    default:
      return KeyCode::Count;
  }
}

// Returns display pixels from the lower left corner.
Vector2 FingerPlace(const SDL_TouchFingerEvent& a_finger) {
  return {a_finger.x * static_cast<float>(Display::Width()), (1 - a_finger.y) * static_cast<float>(Display::Height())};
}

// Returns the display pixels per unit of the window's coordinates. More than 1 on some high-resolution displays.
float PixelsPerUnit(SDL_Window* a_window) {
  int width = 1;
  SDL_GetWindowSize(a_window, &width, nullptr);
  return static_cast<float>(Display::Width()) / static_cast<float>(width);
}

Vector2 MousePlace(SDL_Window* a_window, int a_x, int a_y) {
  const float scale = PixelsPerUnit(a_window);
  return {static_cast<float>(a_x) * scale, static_cast<float>(Display::Height()) - static_cast<float>(a_y) * scale};
}

// Input methods, such as those for Chinese, show their suggestions next to the edited text field.
void PlaceSuggestions(SDL_Window* a_window) {
  static SDL_Rect last{};
  const TextInput* field = TextInput::Current();
  if (!field) return;
  const auto corners = field->Place().Corners();
  const float scale = PixelsPerUnit(a_window);
  const auto convert = [&](float a_pixels) { return static_cast<int>(a_pixels / scale); };
  const SDL_Rect area{convert(corners[1].x), convert(static_cast<float>(Display::Height()) - corners[1].y),
                      convert(corners[2].x - corners[1].x), convert(corners[1].y - corners[0].y)};
  if (!SDL_RectEquals(&area, &last)) SDL_SetTextInputRect(&area);
  last = area;
}

bool TakeWindowEvent(const SDL_WindowEvent& a_event) {
  switch (a_event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
    case SDL_WINDOWEVENT_DISPLAY_CHANGED:
      return true;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      Input::ReleaseAll();
      FrameLoop::SetFocus(false);
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      FrameLoop::SetFocus(true);
      break;
    case SDL_WINDOWEVENT_MINIMIZED:
      FrameLoop::SetPaused(true);
      break;
    case SDL_WINDOWEVENT_RESTORED:
      FrameLoop::SetPaused(false);
      break;
    default:
      break;
  }
  return false;
}

// On keyboards without Latin letters, the key has another letter and is recognised by its position.
bool IsV(const SDL_Keysym& a_key) {
  return a_key.sym == SDLK_v || (a_key.sym > 127 && a_key.scancode == SDL_SCANCODE_V);
}

void Paste() {
  char* text = SDL_GetClipboardText();
  if (text) Input::Type(text);
  SDL_free(text);
}

}  // namespace

bool WindowEvents::Take(SDL_Window* a_window) {
  bool otherSize = false;
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    switch (event.type) {
      case SDL_QUIT:
        FrameLoop::Quit();
        break;
      case SDL_WINDOWEVENT:
        otherSize |= TakeWindowEvent(event.window);
        break;
      case SDL_FINGERDOWN:
        Input::FingerDown(static_cast<int>(event.tfinger.fingerId), FingerPlace(event.tfinger));
        break;
      case SDL_FINGERMOTION:
        Input::FingerMove(static_cast<int>(event.tfinger.fingerId), FingerPlace(event.tfinger));
        break;
      case SDL_FINGERUP:
        Input::FingerUp(static_cast<int>(event.tfinger.fingerId), FingerPlace(event.tfinger));
        break;
      case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID) {
          Input::MouseMove(MousePlace(a_window, event.motion.x, event.motion.y));
        }
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
        Input::MouseMove(MousePlace(a_window, event.button.x, event.button.y));
        (event.type == SDL_MOUSEBUTTONDOWN ? Input::MouseDown : Input::MouseUp)();
        break;
      case SDL_MOUSEWHEEL:
        if (event.wheel.which != SDL_TOUCH_MOUSEID) Input::TurnWheel({event.wheel.preciseX, event.wheel.preciseY});
        break;
      case SDL_KEYDOWN:
        if (IsV(event.key.keysym) && event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) Paste();
        [[fallthrough]];
      case SDL_KEYUP:
        if (const KeyCode key = CodeOf(event.key.keysym.sym); key != KeyCode::Count) {
          (event.type == SDL_KEYDOWN ? Input::KeyDown : Input::KeyUp)(key);
        }
        break;
      case SDL_TEXTINPUT:
        Input::Type(event.text.text);
        break;
      default:
        break;
    }
  }
  PlaceSuggestions(a_window);
  return otherSize;
}

}  // namespace qorv
