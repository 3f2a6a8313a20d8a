#include "platform/window/window.h"

#include <SDL.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>
#include <vector>

#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/device/screen_sleep.h"
#include "platform/picture/screen_picture.h"
#include "platform/ui/input.h"

namespace Platform {
namespace {

constexpr int kWidth = 540;
constexpr int kHeight = 960;
constexpr int kSmallest = 200;
// The shorter side of a usual display, in pixels. Displays with more pixels have smaller pixels.
constexpr double kUsualDisplay = 1080;
// The largest part of the usable display that the window covers, without its frame.
constexpr double kPartOfDisplay = 0.92;
constexpr float kWheelStep = 0.08F;  // of the window's height

// Returns the size of a window that has the shape of a phone and fits the display. On
// displays with small pixels, the window gets more of them.
SDL_Point FittingSize() {
  SDL_Rect display;
  SDL_Rect room;
  if (SDL_GetDisplayBounds(0, &display) || SDL_GetDisplayUsableBounds(0, &room)) {
    return {kWidth, kHeight};
  }
  const double scale =
      std::min({std::max(1.0, std::min(display.w, display.h) / kUsualDisplay),
                room.w * kPartOfDisplay / kWidth, room.h * kPartOfDisplay / kHeight});
  return {std::max(static_cast<int>(kWidth * scale), kSmallest),
          std::max(static_cast<int>(kHeight * scale), kSmallest)};
}

// Whether the environment names a display. Checked first, since SDL prints errors if there is none.
bool NamesDisplay() {
  const auto isNamed = [](const char* variable) {
    const char* const name = std::getenv(variable);
    return name && *name;
  };
  return isNamed("DISPLAY") || isNamed("WAYLAND_DISPLAY");
}

// Whether the driver has no visible output. Players can choose such a driver in SDL_VIDEODRIVER.
bool HasNoVisibleOutput(std::string_view driver) {
  return driver == "offscreen" || driver == "dummy" || driver == "evdev";
}

}  // namespace

class Window::Screen {
 public:
  explicit Screen(SDL_Window* window) : _window(window) { Follow(); }
  Screen(const Screen&) = delete;
  Screen& operator=(const Screen&) = delete;
  ~Screen() {
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }

  void SetIcon(Bitmap picture) {
    SDL_Surface* const icon =
        SDL_CreateRGBSurfaceWithFormatFrom(picture.Pixels.data(), picture.Width, picture.Height, 32,
                                           picture.Width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(_window, icon);
    SDL_FreeSurface(icon);
  }

  void TakeEvents() {
    FollowFocus();
    const bool mayShowSaver = ScreenSleep::Current().IsAllowed();
    if (mayShowSaver != (SDL_IsScreenSaverEnabled() == SDL_TRUE)) {
      mayShowSaver ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
    }
    for (SDL_Event event; SDL_PollEvent(&event);)
      Take(event);
  }

  bool IsVisible() const { return _isVisible; }

  bool Show() {
    if (!_isVisible) return false;
    SDL_Surface* const surface = SDL_GetWindowSurface(_window);
    if (!surface) return false;
    ScreenPicture& picture = ScreenPicture::Current();
    const Painter& painter = picture.Draw(surface->w, surface->h);
    PixelArea change = picture.TakeChange();
    if (std::exchange(_isExposed, false)) change = {0, 0, surface->w, surface->h};
    if (change.IsEmpty()) return false;
    // SDL_ConvertPixels isn't used, since it would write outside the changed area if SDL 2 is built
    // on SDL 3.
    SDL_Surface* const drawn = SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<uint8_t*>(painter.Pixels()), painter.Width(), painter.Height(), 32,
        painter.BytesInRow(), SDL_PIXELFORMAT_RGB888);
    SDL_Rect place{change.Left, change.Top, change.Width(), change.Height()};
    SDL_BlitSurface(drawn, &place, surface, &place);
    SDL_FreeSurface(drawn);
    SDL_UpdateWindowSurfaceRects(_window, &place, 1);
    return true;
  }

 private:
  // SDL counts pixels from the upper left corner, the runtime from the lower left one.
  Vector2 PointAt(float x, float y) const {
    return {x + 0.5F, static_cast<float>(_height) - y - 0.5F};
  }
  Vector2 PointAt(int x, int y) const {
    return PointAt(static_cast<float>(x), static_cast<float>(y));
  }

  // Gives the device's screen the size of the window.
  void Follow() {
    SDL_GetWindowSize(_window, &_width, &_height);
    Host::Current().Device().Screen.Resize(std::max(_width, 1), std::max(_height, 1));
    _isExposed = true;
  }

  // Activates the system's keyboard and its input method while a text field has the focus.
  void FollowFocus() {
    const IKeyboardTarget* const target = Input::Current().Focus();
    if (!target) {
      if (SDL_IsTextInputActive()) SDL_StopTextInput();
      return;
    }
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
    const Rect area = target->PlaceOnScreen();
    const SDL_Rect place{static_cast<int>(area.X), _height - static_cast<int>(area.Top()),
                         static_cast<int>(area.Width), static_cast<int>(area.Height)};
    SDL_SetTextInputRect(&place);
  }

  void Take(const SDL_Event& event) {
    Input& input = Input::Current();
    switch (event.type) {
      case SDL_QUIT:
        return Application::Current().Quit();
      case SDL_APP_LOWMEMORY:
        return Application::Current().ReportLowMemory();
      case SDL_WINDOWEVENT:
        return Take(event.window);
      // On some systems, a finger also causes mouse events, which are ignored.
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (_fingers.empty()) Take(event.button);
        return;
      case SDL_MOUSEMOTION:
        if (_fingers.empty()) input.ReportMove(PointAt(event.motion.x, event.motion.y));
        return;
      case SDL_MOUSEWHEEL: {
        const float step = kWheelStep * static_cast<float>(_height);
        return input.ReportScroll(Vector2{event.wheel.preciseX, event.wheel.preciseY} * -step);
      }
      case SDL_FINGERDOWN:
      case SDL_FINGERMOTION:
      case SDL_FINGERUP:
        return Take(event.tfinger);
      case SDL_KEYUP:
        _isShortcut = false;
        return;
      case SDL_KEYDOWN:
        _isShortcut = IsShortcut(event.key.keysym);
        // Of the keys that are held down, only Backspace repeats.
        if (event.key.repeat != 0 && event.key.keysym.sym != SDLK_BACKSPACE) return;
        return Take(event.key.keysym);
      case SDL_TEXTINPUT:
        // On keyboards without Latin letters, such as Russian ones, SDL reports text even if Ctrl
        // is held. This text is ignored.
        if (std::exchange(_isShortcut, false)) return;
        input.ReportComposition("");
        return input.ReportText(event.text.text);
      case SDL_TEXTEDITING:
        return input.ReportComposition(event.edit.text);
      default:
        return;
    }
  }

  void Take(const SDL_WindowEvent& event) {
    Application& application = Application::Current();
    switch (event.event) {
      case SDL_WINDOWEVENT_SIZE_CHANGED:
        return Follow();
      case SDL_WINDOWEVENT_EXPOSED:
        _isExposed = true;
        return;
      case SDL_WINDOWEVENT_FOCUS_GAINED:
        return application.ReportFocus(true);
      case SDL_WINDOWEVENT_FOCUS_LOST:
        return application.ReportFocus(false);
      case SDL_WINDOWEVENT_MINIMIZED:
      case SDL_WINDOWEVENT_HIDDEN:
        _isVisible = false;
        return application.ReportPause(true);
      case SDL_WINDOWEVENT_RESTORED:
      case SDL_WINDOWEVENT_SHOWN:
        _isVisible = _isExposed = true;
        return application.ReportPause(false);
      default:
        return;
    }
  }

  void Take(const SDL_MouseButtonEvent& event) {
    Input& input = Input::Current();
    const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
    if (event.button == SDL_BUTTON_RIGHT) return input.SetSecondaryHeld(isDown);
    if (event.button != SDL_BUTTON_LEFT) return;
    input.ReportMove(PointAt(event.x, event.y));
    if (isDown) {
      SDL_CaptureMouse(SDL_TRUE);  // so that a release outside the window is reported
      input.ReportPress(PointAt(event.x, event.y));
    } else {
      SDL_CaptureMouse(SDL_FALSE);
      input.ReportRelease();
    }
  }

  // Only the first finger moves the pointer. The others are only counted.
  void Take(const SDL_TouchFingerEvent& event) {
    Input& input = Input::Current();
    const Vector2 point =
        PointAt(event.x * static_cast<float>(_width), event.y * static_cast<float>(_height));
    const bool isFirst = !_fingers.empty() && _fingers.front() == event.fingerId;
    if (event.type == SDL_FINGERDOWN) {
      _fingers.push_back(event.fingerId);
      if (_fingers.size() == 1) input.ReportPress(point);
    } else if (isFirst) {
      input.ReportMove(point);
    }
    if (event.type == SDL_FINGERUP) {
      if (isFirst) {
        input.ReportRelease();
        _fingers.front() = kNoFinger;
      } else {
        std::erase(_fingers, event.fingerId);
      }
      if (std::ranges::all_of(_fingers, [](SDL_FingerID id) { return id == kNoFinger; })) {
        _fingers.clear();
      }
    }
    input.SetMoreTouches(std::max(static_cast<int>(_fingers.size()) - 1, 0));
  }

  static void Take(const SDL_Keysym& key) {
    Input& input = Input::Current();
    switch (key.sym) {
      case SDLK_ESCAPE:
      case SDLK_AC_BACK:
        return input.ReportBack();
      case SDLK_F1:
        return input.ReportToolsKey();
      case SDLK_BACKSPACE:
        return input.ReportErase();
      case SDLK_RETURN:
      case SDLK_KP_ENTER:
        return input.ReportSubmit();
      default:
        if (IsShortcut(key) && IsV(key)) Paste();
    }
  }

  // Returns whether Ctrl is held with a key that types a character. Ctrl with Alt doesn't count,
  // since it is AltGr on some systems.
  static bool IsShortcut(const SDL_Keysym& key) {
    const bool isCharacter = (key.sym & SDLK_SCANCODE_MASK) == 0;
    return isCharacter && (key.mod & KMOD_CTRL) && !(key.mod & (KMOD_ALT | KMOD_MODE));
  }

  // On keyboards without Latin letters, V is the key at the same position as on other keyboards.
  static bool IsV(const SDL_Keysym& key) {
    const bool isLatin = key.sym < 0x80;
    return isLatin ? key.sym == SDLK_v : key.scancode == SDL_SCANCODE_V;
  }

  static void Paste() {
    char* const text = SDL_GetClipboardText();
    if (!text) return;
    Input::Current().ReportText(text);
    SDL_free(text);
  }

  static constexpr SDL_FingerID kNoFinger = -1;

  SDL_Window* _window;
  int _width = 0;
  int _height = 0;
  bool _isVisible = true;
  bool _isShortcut = false;            // whether the key pressed last is part of a shortcut
  bool _isExposed = true;              // whether to redraw the window even if nothing has changed
  std::vector<SDL_FingerID> _fingers;  // fingers on the screen, the first one first
};

std::unique_ptr<Window> Window::Open(const std::string& title) {
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  // X11 is preferred, since only X11 reports when the window is hidden.
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland");
  if (!NamesDisplay()) return nullptr;
  SDL_Window* window = nullptr;
  if (!SDL_InitSubSystem(SDL_INIT_VIDEO)) {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    if (HasNoVisibleOutput(driver)) {
      SDL_QuitSubSystem(SDL_INIT_VIDEO);
      return nullptr;
    }
    // The picture needs no acceleration, but only X11 works without it.
    if (driver == "x11") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    const SDL_Point size = FittingSize();
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x,
                              size.y, SDL_WINDOW_RESIZABLE);
  }
  if (!window || !SDL_GetWindowSurface(window)) {
    const std::string reason = SDL_GetError();
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw std::runtime_error("The desktop can't show the game's window:\n" + reason);
  }
  SDL_SetWindowMinimumSize(window, kSmallest, kSmallest);
  SDL_StopTextInput();
  return std::unique_ptr<Window>(new Window(std::make_unique<Screen>(window)));
}

Window::Window(std::unique_ptr<Screen> screen) : _screen(std::move(screen)) {}
Window::~Window() = default;

void Window::ShowMessage(const std::string& title, const std::string& text) {
  if (!NamesDisplay()) return;
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

bool Window::CopyText(const std::string& text) {
  return SDL_SetClipboardText(text.c_str()) == 0;
}

void Window::SetIcon(Bitmap picture) {
  _screen->SetIcon(std::move(picture));
}

void Window::TakeEvents() {
  _screen->TakeEvents();
}

bool Window::Show() {
  return _screen->Show();
}

bool Window::IsVisible() const {
  return _screen->IsVisible();
}

bool Window::WaitForEvent(double mostSeconds) {
  return SDL_WaitEventTimeout(nullptr, static_cast<int>(mostSeconds * 1000)) != 0;
}

}  // namespace Platform
