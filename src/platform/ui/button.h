#pragma once

#include "platform/scene/scene_event.h"
#include "platform/ui/selectable.h"

namespace Platform {

// What a button is for, told by its colour.
enum class ButtonLook : uint8_t {
  Auto,   // by its name and its size, where nobody says it
  Green,  // goes on
  Gold,   // costs something
  Blue,   // a second way
  Grey,   // quiet
  Red,    // refuses or deletes
  Tab,    // one of several, of which one is open
  OpenTab,
};
constexpr auto EnumNames(ButtonLook) {
  using enum ButtonLook;
  return std::to_array<Base::EnumEntry>({{Auto, "Auto"},
                                         {Green, "Green"},
                                         {Gold, "Gold"},
                                         {Blue, "Blue"},
                                         {Grey, "Grey"},
                                         {Red, "Red"},
                                         {Tab, "Tab"},
                                         {OpenTab, "OpenTab"}});
}

class Button : public Selectable, public IPointerClickHandler {
 public:
  SceneEvent<>& OnClick() { return _onClick; }

  ButtonLook Look() const { return _look; }
  void SetLook(ButtonLook look) { _look = look; }

  void OnPointerClick(PointerEvent& event) override;
  // The same as a click, without a pointer.
  void Press();
  void Describe(Fields& fields) override;

 private:
  SceneEvent<> _onClick;
  ButtonLook _look = ButtonLook::Auto;
  std::string _sound;  // in place of the theme's
};

}  // namespace Platform
