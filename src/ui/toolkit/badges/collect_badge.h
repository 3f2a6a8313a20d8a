#pragma once

#include <cstdint>
#include <optional>

#include "app/contract/scene_object.h"
#include "model/records/collect_badge_config.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

class MultiSwitchGameObjectActive;

// The small mark on buttons and cards that tells the player of something that waits there.
class CollectBadge : public SceneObject {
 public:
  using Config = Model::CollectBadgeConfig;

  // Without a config it hides.
  void Setup(std::optional<Config> config);
  void Refresh();
  void ResetState();

  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;

 private:
  using Mark = Platform::Handle<MultiSwitchGameObjectActive>;
  void Show(const Mark& mark) const;
  // An answer of the server changes many things at once.
  void RefreshLater() { _isStale = true; }

  Mark _content;
  Mark _done;
  Mark _exclamation;
  Mark _counter;
  Platform::Handle<Platform::Label> _counterLabel;

  // At run time.
  std::optional<Config> _config;
  bool _isStale = false;
};

// The base of badges that are bound to a time.
class Badge : public SceneObject {
 public:
  void Setup(int64_t endTimestamp);
  virtual void Refresh();
  virtual void OnClick() {}
  int64_t EndTimestamp() const { return _endTimestamp; }

  void OnDestroyed() override { _updating.Stop(); }
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  // Runs until the next refresh.
  virtual Platform::Routine COR_Update();

  Platform::Handle<MultiSwitchGameObjectActive> _switch;

 private:
  // At run time.
  int64_t _endTimestamp = 0;
  Platform::RoutineHandle _updating;
};

}  // namespace Brannick::Ui
