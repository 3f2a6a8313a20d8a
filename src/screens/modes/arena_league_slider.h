#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Brannick::Model {
class PvpLeagueTemplate;
}
namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
}

namespace Brannick::Ui {

class MultiSwitch;

class PvpLeagueBehaviour : public SceneObject {
 public:
  void Setup(const Model::PvpLeagueTemplate& data) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
};

class PvpLeagueTemplateGridCollectionSlot
    : public BasicGridCollectionSlot<Model::PvpLeagueTemplate> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<PvpLeagueBehaviour> _leagueBehaviour;
};
using PvpLeagueTemplateGridCollection = ShortCollectionOf<PvpLeagueTemplateGridCollectionSlot>;

// A strip of all leagues, from the lowest to the highest. The player's league is enlarged in the
// middle, and the strip slides when it changes.
class ArenaLeagueSlider : public SceneObject {
 public:
  using League = std::shared_ptr<Model::PvpLeagueTemplate>;

  void Setup(const League& league);
  void SetupAsUnknown();
  // Calls `onSnapEnd` after the slide, or at once if the strip doesn't have to move.
  void SlideToTier(const League& league, Base::Callback<void()> onSnapEnd = {});
  void OnRectangleChanged() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnDisable() override;

 private:
  using Slot = PvpLeagueTemplateGridCollection::Slot;

  void OnSlotSetup(const League&, Slot& slot, int index);
  // Returns the index of the league in `_leagues`. No value if it isn't among them.
  std::optional<size_t> IndexOf(const League& league) const;
  void ShowName() const;
  void SetPlace(float position);

  Platform::Handle<PvpLeagueTemplateGridCollection> _grid;
  Platform::Handle<Platform::Label> _text;
  Platform::Handle<MultiSwitch> _unknownLeagueSwitch;

  // Set at run time, not by layouts.
  std::vector<League> _leagues;
  League _currentLeague;
  std::vector<Platform::Handle<Slot>> _cards;  // in the order of `_leagues`
  float _place = 0;
  Platform::Tween _slide;
};

}  // namespace Brannick::Ui
