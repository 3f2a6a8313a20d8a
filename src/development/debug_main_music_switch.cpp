#include <cstdint>
#include <string>
#include <vector>

#include "app/contract/audio.h"
#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/local_data_manager.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"

namespace Brannick::Development {
namespace {

// Lets a developer try the home screen with different music.
class DebugMainMusicSwitch : public SceneObject {
 public:
  void OnClick() {
    auto& selected = Services().LocalData()->MainMusicSelected();
    selected.Set((Selected() + 1) % static_cast<int32_t>(_events.size()));
    Apply();
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_events));
    fields.Press("OnClick", &DebugMainMusicSwitch::OnClick);
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    if (_events.empty()) Object().SetActive(false);
  }
  void CustomStart() override {
    SceneObject::CustomStart();
    Apply();
  }

 private:
  // Returns the stored index, or 0 if the list of music has become too short for it.
  int32_t Selected() const {
    const int32_t selected = Services().LocalData()->MainMusicSelected().Get();
    return selected >= 0 && selected < static_cast<int32_t>(_events.size()) ? selected : 0;
  }
  void Apply() const {
    if (!Services().AudioManager()) return;
    Services().AudioManager()->SetMainMusicOverride(_events[static_cast<size_t>(Selected())]);
  }

  std::vector<std::string> _events;  // the paths of the music events
};

const Platform::Registered<DebugMainMusicSwitch> registered;

}  // namespace
}  // namespace Brannick::Development
