#pragma once

#include "platform/scene/scene_event.h"
#include "platform/ui/selectable.h"

namespace Platform {

// The colour of a button, which shows its purpose.
enum class ButtonLook : uint8_t {
  Auto,   // the colour depends on the button's name and size
  Green,  // accepts or continues
  Gold,   // costs something
  Blue,   // offers an alternative
  Grey,   // does something less important
  Red,    // refuses or deletes
  Tab,    // a tab that isn't open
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
  // Does the same as a click on the button, for callers without a pointer event.
  void Press();
  void Describe(Fields& fields) override;

 private:
  SceneEvent<> _onClick;
  ButtonLook _look = ButtonLook::Auto;
  std::string _sound;  // played on a click; if empty, the theme's sound is played
};

}  // namespace Platform
