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
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<PvpLeagueBehaviour, ArenaLeagueSlider> registered;

constexpr float kDistance = 230;   // between two leagues, in units
constexpr float kSmallest = 0.6F;  // beside the middle
constexpr float kSecondsForAStep = 0.7F;

}  // namespace

void PvpLeagueBehaviour::Setup(const Model::PvpLeagueTemplate& data) const {
  if (data.ImageId() != 0) _image->LoadAssetAsync(*Services().AssetsLoader(), data.ImageId());
}

void PvpLeagueBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_image));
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
  _shown.assign(_cards.size(), _leagues.size());
  if (!index) return;
  ShowName();
  SetPlace(static_cast<float>(*index));
}

void ArenaLeagueSlider::SetupAsUnknown() {
  Setup(nullptr);
}

void ArenaLeagueSlider::SlideToTier(const League& league, std::function<void()> onSnapEnd) {
  const auto from = IndexOf(_currentLeague);
  const auto to = IndexOf(league);
  if (!from || !to || from == to) {
    if (onSnapEnd) onSnapEnd();
    return;
  }
  _currentLeague = league;
  const auto end = static_cast<float>(*to);
  _slide.Kill();
  _slide = Platform::Tween::Property(
               *this, [](const ArenaLeagueSlider& slider) { return slider._place; },
               [](ArenaLeagueSlider& slider, float place) { slider.SetPlace(place); }, end,
               std::abs(end - _place) * kSecondsForAStep)
               .SetEase(Platform::Ease::InOutCubic)
               .OnComplete([self = Platform::Handle(this), isPromoted = *to > *from,
                            onSnapEnd = std::move(onSnapEnd)] {
                 if (self) self->ShowName();
                 if (self && isPromoted) self->PlaySound(Sounds::LevelUp);
                 if (onSnapEnd) onSnapEnd();
               });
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

void ArenaLeagueSlider::SetPlace(float place) {
  _place = place;
  const auto reach = static_cast<float>(_cards.size()) / 2;
  for (const auto& card : _cards)
    card->Object().SetActive(false);
  for (size_t i = 0; i < _leagues.size(); ++i) {
    const float distance = static_cast<float>(i) - place;
    if (std::abs(distance) >= reach) continue;
    const size_t number = i % _cards.size();
    PvpLeagueBehaviour& card = *_cards[number];
    card.Object().SetActive(true);
    if (std::exchange(_shown[number], i) != i) card.Setup(*_leagues[i]);
    Platform::RectTransform& rectangle = *card.Transform().AsRectangle();
    rectangle.SetAnchoredPosition({distance * kDistance, rectangle.AnchoredPosition().Y});
    const float scale = 1 - (1 - kSmallest) * std::min(std::abs(distance), 1.0F);
    rectangle.SetLocalScale({scale, scale, 1});
  }
}

// What is cut off has ended.
void ArenaLeagueSlider::CustomOnDisable() {
  _slide.Complete();
  SceneObject::CustomOnDisable();
}

void ArenaLeagueSlider::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_cards, _text, _unknownLeagueSwitch));
}

}  // namespace Brannick::Ui
