#pragma once

#include <optional>

#include "app/contract/scene_object.h"
#include "model/records/collect_badge_config.h"
#include "platform/scene/handle.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

class MultiSwitchGameObjectActive;

// A small mark on a button or card, which shows the player that something is waiting there.
class CollectBadge : public SceneObject {
 public:
  using Config = Model::CollectBadgeConfig;

  // Hides the badge if there is no config.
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
  // Refreshes only once a frame, because an answer of the server changes many things at once.
  void RefreshLater() { _isStale = true; }

  Mark _content;
  Mark _done;
  Mark _exclamation;
  Mark _counter;
  Platform::Handle<Platform::Label> _counterLabel;

  // Set at run time, not by layouts.
  std::optional<Config> _config;
  bool _isStale = false;
};

}  // namespace Brannick::Ui
