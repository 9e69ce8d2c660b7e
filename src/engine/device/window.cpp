/*
 * Owns the SDL window and hands its events on in the input phase. Keys and text go to Keys,
 * fingers and the free mouse to Pointers; while the mouse is captured, its buttons become keys and
 * its motion adds up in `steps` until TakeSteps fetches it. Size, focus and the lost flag are kept
 * here for Screen, Window and Mouse to answer from. SDL counts y downwards, so positions and steps
 * are turned round before they leave.
 */
#include "engine/device/window.h"

#include <SDL.h>

#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/render/renderers.h"
#include "engine/scene/engine.h"
#include "engine/store/store.h"
#include "engine/ui/pointer.h"

static SDL_Window* window;
static int width = 1280, height = 720;
// True from the start, so the first TakeLost reports a loss before any event has come.
static bool lost = true;
static bool captured = false, mouseMoved = false, focused = true, fullScreen = false;
static Vec2 steps{0};
static constexpr const char* FullScreenKey = "fullscreen";

// A small screen: with its frame the window would reach below the edge, where the lowest buttons are.
static bool IsTooLarge(int wide, int high) {
  constexpr int Frame = 40;
  SDL_Rect free;
  // A window 720 high needs 760 free. If SDL can't tell the bounds, the window counts as fitting.
  return SDL_GetDisplayUsableBounds(0, &free) == 0 && (free.w < wide || free.h < high + Frame);
}

void* Window::Open() {
  const Engine::Options& options = Engine::Settings();
  if (options.offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  // Otherwise SDL would also send each touch as a mouse event, and one finger would move pointer 0
  // as well as its own.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // who clicks on a button of a window behind means it
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return nullptr;
  SDL_StopTextInput();  // else every key that is pressed counts as typed, too
  // SDL takes these attributes into account when it creates the window, so they have to be set
  // before that.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  fullScreen = !options.offscreen && Store::GetInt(FullScreenKey) != 0;
  const Uint32 flags = SDL_WINDOW_OPENGL | (options.offscreen ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE) |
                       (fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP
                        : !options.offscreen && IsTooLarge(options.width, options.height) ? SDL_WINDOW_MAXIMIZED
                                                                                          : 0);
  window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                            options.height, flags);
  // A maximized or full screen window doesn't get the size asked for, so the real one is read
  // back.
  if (window) SDL_GetWindowSize(window, &width, &height);
  return window;
}

void* Window::Handle() { return window; }
bool Window::HasFocus() { return focused; }
bool Window::IsFullScreen() { return fullScreen; }

void Window::SetFullScreen(bool on) {
  if (!window || on == fullScreen) return;
  if (SDL_SetWindowFullscreen(window, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) != 0)
    return LogWarning("the window can't be changed: {}", SDL_GetError());
  // Remembered and stored only after SDL has agreed. The new size comes later, with the event for
  // it.
  fullScreen = on;
  Store::Set(FullScreenKey, int{on});
  Store::Save();
}

void Window::MoveMouse(Vec2 more) {
  mouseMoved = true;
  steps += more;
}

bool Mouse::Exists() { return mouseMoved; }
Vec2 Mouse::TakeSteps() { return std::exchange(steps, Vec2(0)); }
void Mouse::Capture(bool on) {
  // Losing the focus gives the mouse back, and gaining it doesn't capture it again; that takes a
  // new call.
  on &= focused;  // else it is another window's
  if (on == captured || !window) return;
  captured = on;
  // Steps from before the change must not turn the view.
  steps = Vec2(0);
  // The button's release will go to Keys from now on, so a press that began with the free pointer
  // has to end here.
  if (on) Pointers::Up(0);
  // Reports are applied in order, so a button that is still down is released here and pressed
  // again below. Left and Right have SDL's button numbers, which is why Handle can pass those on
  // unchanged.
  for (const int button : {Left, Right}) Keys::Release(button);
  SDL_SetRelativeMouseMode(on ? SDL_TRUE : SDL_FALSE);
  const Uint32 pressed = on ? SDL_GetMouseState(nullptr, nullptr) : 0;
  for (const int button : {Left, Right})
    if (pressed & SDL_BUTTON(button)) Keys::Press(button);  // he held it already
}

int Screen::Width() { return width; }
int Screen::Height() { return height; }
// Reading clears the flag, so a second caller would learn nothing of the same loss.
bool Screen::TakeLost() { return std::exchange(lost, false); }

namespace {

// At a height of 720, a y of 20 from the top becomes 700.
Vec2 Flipped(float x, float y) { return {x, static_cast<float>(height) - y}; }

// The mouse is finger 0; real fingers count from 1.
int FingerOf(const SDL_TouchFingerEvent& event) { return 1 + static_cast<int>(event.fingerId % 1000); }

// Either of a pair counts as the one that has the name, and so does a key of the number block.
int KeyOf(const SDL_Keysym& key) {
  switch (key.sym) {
    case SDLK_KP_ENTER:
      return Keys::Enter;
    case SDLK_RCTRL:
      return Keys::Control;
    case SDLK_RSHIFT:
      return Keys::Shift;
    case SDLK_RALT:
      return Keys::Alt;
    default:
      return key.sym;
  }
}

void PressKey(const SDL_KeyboardEvent& event) {
  int key = KeyOf(event.keysym);
  // Returns before the full screen switch, which would otherwise go back and forth while F11 is
  // held.
  if (event.repeat) return Keys::Repeat(key);
  if (key == Keys::Enter && event.keysym.mod & KMOD_ALT) key = Keys::F11;
  if (key == Keys::F11) Window::SetFullScreen(!fullScreen);
  Keys::Press(key);
}

// The second press of a double click.
bool IsSecond(const SDL_MouseButtonEvent& event) {
  constexpr Uint32 Quick = 330;  // milliseconds
  constexpr int Near = 8;        // pixels
  static SDL_MouseButtonEvent last;
  // Each press replaces the last one, so a quick third press counts as a second again. Presses at
  // 1000 and 1300 ms, 5 pixels apart, are a double click; a timestamp of 0 means there was none
  // before.
  const SDL_MouseButtonEvent before = std::exchange(last, event);
  return before.timestamp && event.timestamp - before.timestamp < Quick && std::abs(event.x - before.x) < Near &&
         std::abs(event.y - before.y) < Near;
}

void Handle(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
      Engine::Quit();
      break;
    case SDL_WINDOWEVENT:
      // Set for every window event, not just a new size, since the picture may be gone after
      // others too.
      lost = true;
      if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
        // At least 1, so that nobody who divides by the size meets a zero.
        width = std::max(1, event.window.data1);
        height = std::max(1, event.window.data2);
      } else if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) {
        Engine::SetPaused(true);
      } else if (event.window.event == SDL_WINDOWEVENT_RESTORED) {
        Engine::SetPaused(false);
      } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) {
        focused = true;
      } else if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
        focused = false;
        Mouse::Capture(false);
      }
      break;
    case SDL_MOUSEBUTTONDOWN:
      if (captured)
        Keys::Press(event.button.button);
      else if (event.button.button == SDL_BUTTON_LEFT)
        Pointers::Down(0, Flipped(static_cast<float>(event.button.x), static_cast<float>(event.button.y)),
                       IsSecond(event.button));
      break;
    case SDL_MOUSEBUTTONUP:
      if (captured)
        Keys::Release(event.button.button);
      else if (event.button.button == SDL_BUTTON_LEFT)
        Pointers::Up(0);
      break;
    case SDL_MOUSEMOTION:
      mouseMoved = true;
      if (captured) {
        // Returns to the loop without moving pointer 0, which has no place on the screen while the
        // mouse turns the view.
        Window::MoveMouse(Vec2(event.motion.xrel, -event.motion.yrel));
        break;
      }
      Pointers::Move(0, Flipped(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)));
      break;
    case SDL_MOUSEWHEEL:
      Pointers::Wheel(event.wheel.preciseY);
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION: {
      // SDL gives fingers as fractions of the window: 0.5 and 0.25 in 1280 by 720 are pixel 640
      // and 180 from the top, so y is 540.
      const Vec2 pixel =
          Flipped(event.tfinger.x * static_cast<float>(width), event.tfinger.y * static_cast<float>(height));
      if (event.type == SDL_FINGERDOWN)
        Pointers::Down(FingerOf(event.tfinger), pixel);
      else
        Pointers::Move(FingerOf(event.tfinger), pixel);
      break;
    }
    case SDL_FINGERUP:
      Pointers::Up(FingerOf(event.tfinger));
      break;
    case SDL_KEYDOWN:
      PressKey(event.key);
      break;
    case SDL_KEYUP:
      Keys::Release(KeyOf(event.key.keysym));
      break;
    case SDL_TEXTINPUT:
      Keys::Type(event.text.text);
      break;
    case SDL_TEXTEDITING:
      Keys::Compose(event.edit.text);
      break;
    case SDL_TEXTEDITING_EXT:
      Keys::Compose(event.editExt.text);
      // The text of this event belongs to the receiver. Compose has copied it by now, so it can be
      // freed.
      SDL_free(event.editExt.text);
      break;
    default:
      break;
  }
}

const InPhase events(
    Phase::Input,
    [] {
      // Without a window no events are fetched; with one, the queue is emptied in each pass, so
      // that input doesn't lag behind by frames.
      if (!window) return;
      SDL_Event event;
      while (SDL_PollEvent(&event)) Handle(event);
    },
    -10);

}  // namespace
