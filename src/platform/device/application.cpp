#include "platform/device/application.h"

#include <utility>

namespace Platform {

Application::Application(Runtime& runtime)
    : _runtime(runtime),
      _input(runtime.On(FramePhase::Input).Subscribe([this] { RaiseReported(); })) {}

void Application::ReportPause(bool isPaused) {
  Report([=, this] {
    if (std::exchange(_isPaused, isPaused) == isPaused) return;
    TellComponents([=](Component& component) { component.OnApplicationPause(isPaused); });
    Paused.Raise(isPaused);
  });
}

void Application::ReportFocus(bool hasFocus) {
  Report([=, this] {
    if (std::exchange(_hasFocus, hasFocus) == hasFocus) return;
    TellComponents([=](Component& component) { component.OnApplicationFocus(hasFocus); });
    FocusChanged.Raise(hasFocus);
  });
}

void Application::ReportLowMemory() {
  Report([this] { LowMemory.Raise(); });
}

void Application::Quit() {
  Report([this] {
    if (std::exchange(_hasQuit, true)) return;
    TellComponents([](Component& component) { component.OnApplicationQuit(); });
    Quitting.Raise();
  });
}

void Application::Report(Base::Callback<void()> event) {
  const std::lock_guard lock(_mutex);
  _reported.push_back(std::move(event));
}

void Application::RaiseReported() {
  std::vector<Base::Callback<void()>> reported;
  {
    const std::lock_guard lock(_mutex);
    reported.swap(_reported);
  }
  for (const auto& raise : reported)
    raise();
}

// The called function may deactivate other objects, so each object is checked right before its
// call. Destroyed components still exist until the frame ends.
void Application::TellComponents(const std::function<void(Component&)>& tell) const {
  for (Component* const component : _runtime.FindAll<Component>()) {
    if (component->Object().IsActiveInHierarchy()) Log::Guard([&] { tell(*component); });
  }
}

}  // namespace Platform
