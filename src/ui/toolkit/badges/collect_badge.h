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

}  // namespace Brannick::Ui
