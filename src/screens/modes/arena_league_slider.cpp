#include "screens/modes/arena_league_slider.h"

#include <algorithm>
#include <cmath>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "data/root/data_root.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/events/arena.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/assets/show_file.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<PvpLeagueBehaviour, PvpLeagueTemplateGridCollectionSlot,
                           ArenaLeagueSlider>
    registered;
const Platform::Registered<PvpLeagueTemplateGridCollection> leagues(
    "PvpLeagueTemplateGridCollection");

constexpr float kDistance = 230;   // between two neighbouring leagues, in canvas units
constexpr float kSmallest = 0.6F;  // scale of all leagues except the middle one
constexpr float kReach = 2;        // leagues 2 or more steps from the middle are hidden
constexpr float kHeight = 222;     // strip height on a normal phone; leagues grow in a taller strip
constexpr float kLargest = 1.4F;
constexpr float kSecondsForAStep = 0.7F;

}  // namespace

void PvpLeagueBehaviour::Setup(const Model::PvpLeagueTemplate& data) const {
  ShowFile(*_image, data.ImageId());
}

void PvpLeagueBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_image));
}

void PvpLeagueTemplateGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  if (item) _leagueBehaviour->Setup(*item);
}

void PvpLeagueTemplateGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_leagueBehaviour));
}

void ArenaLeagueSlider::CustomAwake() {
  SceneObject::CustomAwake();
  _grid->SetupGridItemEvent.Add({this, &ArenaLeagueSlider::OnSlotSetup});
}

void ArenaLeagueSlider::OnSlotSetup(const League&, Slot& slot, int index) {
  _cards[static_cast<size_t>(index)] = &slot;
}

void ArenaLeagueSlider::Setup(const League& league) {
  _slide.Kill();
  _leagues.clear();
  for (const auto& [id, each] : Services().DataRoot()->PvpLeagueTemplatesCache().Data()) {
    if (each->Type() != Tables::PvpLeague::None) _leagues.push_back(each);
  }
  std::ranges::sort(_leagues, {}, [](const League& each) { return each->Type(); });
  _currentLeague = league;
  const auto index = IndexOf(league);
  _unknownLeagueSwitch->SetState(!index);
  if (!index) return;
  _cards.assign(_leagues.size(), {});
  _grid->Setup(_leagues);
  ShowName();
  SetPlace(static_cast<float>(*index));
}

void ArenaLeagueSlider::SetupAsUnknown() {
  Setup(nullptr);
}

void ArenaLeagueSlider::SlideToTier(const League& league, Base::Callback<void()> onSnapEnd) {
  if (_cards.empty()) return GLog::Warning("Tried to use not initialized component.", this);
  if (_slide.IsPlaying()) {
    return GLog::Warning("Tried to animate component that was already being animated", this);
  }
  const auto from = IndexOf(_currentLeague);
  const auto to = IndexOf(league);
  if (!from || !to || from == to) return onSnapEnd();
  _currentLeague = league;
  const auto end = static_cast<float>(*to);
  _slide =
      Platform::Tween::Property(
          *this, [](const ArenaLeagueSlider& slider) { return slider._place; },
          [](ArenaLeagueSlider& slider, float position) { slider.SetPlace(position); }, end,
          std::abs(end - _place) * kSecondsForAStep)
          .SetEase(Platform::Ease::InOutCubic)
          .OnComplete({this, [this, isPromoted = *to > *from, onSnapEnd = std::move(onSnapEnd)] {
                         ShowName();
                         if (isPromoted) PlaySound(Sounds::LevelUp);
                         onSnapEnd();
                       }});
}

std::optional<size_t> ArenaLeagueSlider::IndexOf(const League& league) const {
  const auto found = std::ranges::find(_leagues, league);
  if (!league || found == _leagues.end()) return {};
  return static_cast<size_t>(found - _leagues.begin());
}

void ArenaLeagueSlider::ShowName() const {
  _text->SetText(Services().Localization()->Translate(_currentLeague->TranslatedTitle(),
                                                      _currentLeague->Title()));
}

void ArenaLeagueSlider::OnRectangleChanged() {
  SceneObject::OnRectangleChanged();
  if (!_cards.empty()) SetPlace(_place);
}

void ArenaLeagueSlider::SetPlace(float position) {
  _place = position;
  const float size = std::clamp(Transform().AsRectangle()->Height() / kHeight, 1.0F, kLargest);
  for (size_t i = 0; i < _cards.size(); ++i) {
    const float distance = static_cast<float>(i) - position;
    _cards[i]->Object().SetActive(std::abs(distance) < kReach);
    Platform::RectTransform& rectangle = *_cards[i]->Transform().AsRectangle();
    rectangle.SetAnchoredPosition({distance * kDistance, rectangle.AnchoredPosition().Y});
    const float scale = size * (1 - (1 - kSmallest) * std::min(std::abs(distance), 1.0F));
    rectangle.SetLocalScale({scale, scale, 1});
  }
}

// An interrupted slide jumps to its end.
void ArenaLeagueSlider::CustomOnDisable() {
  _slide.Complete();
  SceneObject::CustomOnDisable();
}

void ArenaLeagueSlider::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_grid, _text, _unknownLeagueSwitch));
}

}  // namespace Brannick::Ui
