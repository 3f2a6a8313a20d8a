#pragma once

#include <vector>

#include "app/contract/scene_object.h"
#include "framework/core/events/weak_event.h"
#include "platform/scene/handle.h"
#include "platform/scene/scene_event.h"
#include "platform/ui/readable.h"

namespace Platform {
class Button;
class GameObject;
}  // namespace Platform

namespace Brannick::Ui {

class MultiSwitch;

// The button of a tab. A tab and its button have the same index, wherever they are in the scene.
class TabButton : public SceneObject, public Platform::IReadable {
 public:
  virtual int Index() const = 0;
  void SetIsSelected(bool isSelected);
  void OnButtonClicked();

  std::string Reading() const override { return std::string(_isSelected ? kSelected : ""); }
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<TabButton*>> ButtonClickedEvent;

 private:
  Platform::Handle<Platform::Button> _button;
  Platform::Handle<MultiSwitch> _isSelectedSwitch;
  Platform::SceneEvent<> _buttonSelectedEvent;

  // Set at run time, not by layouts.
  bool _isSelected = false;
};

class TabButtonGeneric : public TabButton {
 public:
  int Index() const override { return _index; }
  void SetIndex(int index) { _index = index; }
  void Describe(Platform::Fields& fields) override;

 private:
  int _index = 0;
};

template <class Enum>
class TabButtonWithEnum : public TabButton {
 public:
  int Index() const override { return static_cast<int>(_type); }
  void Describe(Platform::Fields& fields) override {
    TabButton::Describe(fields);
    fields(FIELDS(_type));
  }

 private:
  Enum _type{};
};

class TabInstance : public SceneObject {
 public:
  virtual int Index() const = 0;
  virtual bool CanGetSelected() const { return true; }
  virtual Platform::GameObject& TabRoot() const { return Object(); }
  virtual void SetState(bool isVisible, bool isInstant);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _visibleSwitch;
};

class TabInstanceGeneric : public TabInstance {
 public:
  int Index() const override { return _index; }
  void Describe(Platform::Fields& fields) override;

 private:
  int _index = 0;
};

template <class Enum>
class TabInstanceWithEnum : public TabInstance {
 public:
  int Index() const override { return static_cast<int>(_type); }
  Enum Type() const { return _type; }
  void Describe(Platform::Fields& fields) override {
    TabInstance::Describe(fields);
    fields(FIELDS(_type));
  }

 private:
  Enum _type{};
};

// The tabs of a tab view. `TabsViewButtonSet` has the buttons. Some subclasses leave out tabs
// without content.
class TabsViewTabSet : public SceneObject {
 public:
  using List = std::vector<Platform::Handle<TabInstance>>;
  virtual const List& Tabs() = 0;
};

class TabsViewGenericTabSet : public TabsViewTabSet {
 public:
  const List& Tabs() override { return _tabs; }
  void Describe(Platform::Fields& fields) override;

 private:
  List _tabs;
};

class TabsViewButtonSet : public SceneObject {
 public:
  using List = std::vector<Platform::Handle<TabButton>>;
  virtual const List& Buttons() = 0;
};

class TabViewGenericButtonSet : public TabsViewButtonSet {
 public:
  const List& Buttons() override { return _buttons; }
  void Describe(Platform::Fields& fields) override;

 private:
  List _buttons;
};

}  // namespace Brannick::Ui
