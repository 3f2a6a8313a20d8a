#pragma once

#include <string>
#include <vector>

#include "base/enum_names.h"
#include "platform/animation/animation_clip.h"
#include "platform/content/arrangement.h"
#include "platform/fields/fields.h"
#include "platform/scene/scene_event.h"
#include "platform/ui/readable.h"
#include "platform/ui/ui_component.h"

namespace Platform {
class Button;
class CanvasGroup;
}  // namespace Platform

// Components like those of real screens.
namespace Platform::SampleScreen {

enum class Speed : uint8_t { None, Slow, Fast };
constexpr auto EnumNames(Speed) {
  using enum Speed;
  return std::to_array<Base::EnumEntry>({{None, "NULL"}, {Slow, "Slow"}, {Fast, "Fast"}});
}

class Caption : public UiComponent {
 public:
  void Describe(Fields& fields) override;
  void SetText(const std::string& text) { _text = text; }

  std::string _text;
  Color _color;
};

// Shows the progress of something.
class Gauge : public UiComponent {
 public:
  virtual void SetValue(float value) = 0;
};

class BarGauge : public Gauge {
 public:
  void Describe(Fields& fields) override;
  void SetValue(float value) override { _value = value; }

  float _value = 0.5F;
  Handle<GameObject> _fill;
};

struct SpawnerConfig {
  Handle<GameObject> Template;
  std::vector<Handle<Transform>> Rows;
  std::string PoolName;
  Handle<EngineObject> Parameter;

  void Describe(Fields& fields);
};

class Spawner : public Component {
 public:
  void Describe(Fields& fields) override;

  SpawnerConfig _config;
  SceneEvent<Spawner*> _onSpawned;
};

// Shows one of its objects at a time.
class Switch : public UiComponent, public IReadable {
 public:
  void Describe(Fields& fields) override;
  std::string Reading() const override { return std::to_string(_state); }

  int _state = -1;
  std::vector<Handle<GameObject>> _states;
};

struct Prize {
  Handle<Caption> Name;
  int Count = 1;

  void Describe(Fields& fields);
};

class LevelScreen;

class LevelSlot : public UiComponent {
 public:
  void Describe(Fields& fields) override;

  Handle<Caption> _level;
  Handle<LevelScreen> _screen;
  Handle<Caption> _hint;  // shared by all slots
};

// A view that scrolls. It puts the object `_content` into the object `_window`.
class Scroller : public UiComponent, public IArranger {
 public:
  void Describe(Fields& fields) override;
  void Arrange(UnplacedObjects& open) override;

  Handle<RectTransform> _window;
  Handle<RectTransform> _content;
  SceneEvent<Vector2> _onScrolled;
};

class LevelScreen : public UiComponent {
 public:
  void Describe(Fields& fields) override;
  void OnAwake() override { ++_awakenings; }
  void OnScrolled(Vector2 position) { _position = position; }
  void OnSpawned(Spawner* spawner) { _spawned = spawner; }
  void Close() { _isClosed = true; }
  void OnClickStart() { _isStarted = true; }
  void SetSpeed(Speed speed) { _speed = speed; }
  void OpenTab(int tab) { _tab = tab; }

  static inline int _awakenings = 0;

  int16_t _hero = -1;
  Speed _speed = Speed::Slow;
  float _indentation = 5;
  Vector3 _offset;
  std::string _format = "<b>{0}</b>";
  std::vector<std::string> _tags{"T_SLOW", "T_FAST"};
  AnimatorTable _clips;
  Handle<Caption> _title;
  Handle<Gauge> _progress;
  Handle<Scroller> _scroller;
  Handle<Spawner> _slots;
  std::vector<Handle<RectTransform>> _icons;
  Handle<CanvasGroup> _group;
  Handle<Button> _startButton;
  Handle<Switch> _speedSwitch;
  std::vector<Prize> _prizes;
  Handle<Caption> _customHint;
  SceneEvent<> _onClosed;

  Vector2 _position;
  Handle<Spawner> _spawned;
  bool _isClosed = false;
  bool _isStarted = false;
  int _tab = 0;
};

}  // namespace Platform::SampleScreen
