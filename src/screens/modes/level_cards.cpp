#include "screens/modes/level_cards.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "battle/setup/start/battle_data_factory.h"
#include "model/levels/level.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<LevelCardBehaviour, LevelCardSlotGridCollection> registered;

}  // namespace

LevelCard::LevelCard(std::shared_ptr<Model::Level> level, uint16_t current)
    : Level(std::move(level)), StageNumber(Level->LevelNo()) {
  using enum Status;
  ClearedStatus = StageNumber < current ? Completed : StageNumber == current ? Current : Locked;
}

void LevelCardBehaviour::Setup(const LevelCard& card) {
  _data = card;
  _levelNo->SetText({card.StageNumber});
  _stateSwitch->SetState(card.ClearedStatus);
}

void LevelCardBehaviour::StartLevel() {
  if (!Is(LevelCard::Status::Current)) return;
  Services().BattleDataFactory()->GoToBattlePanel(_data->Level->Type(), _data->Level->LevelNo());
}

void LevelCardBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_levelNo, _stateSwitch));
  fields.Press("StartLevel", &LevelCardBehaviour::StartLevel);
}

void LevelCardSlotGridCollection::Setup(const std::vector<LevelCard>& cards) {
  size_t count = 0;
  float top = 0;
  _middleOfCurrent = 0;
  _currentCard->Object().SetActive(false);
  for (const LevelCard& data : cards) {
    const bool isCurrent = data.ClearedStatus == LevelCard::Status::Current;
    LevelCardBehaviour& card = isCurrent ? *_currentCard : CardAt(count++);
    card.Object().SetActive(true);
    card.Object().MakeLast();
    card.Setup(data);
    Platform::RectTransform& place = *card.Transform().AsRectangle();
    place.SetAnchoredPosition({place.AnchoredPosition().X, -top});
    if (isCurrent) _middleOfCurrent = top + place.Height() / 2;
    top += place.Height() + _gap;
  }
  for (size_t i = count; i < _spawned.size(); ++i)
    _spawned[i]->Object().SetActive(false);
  _content->SetSizeOn(Platform::Axis::Vertical, std::max(top - _gap, 0.0F));
}

void LevelCardSlotGridCollection::ScrollToCurrent() const {
  const float seen = _view->Viewport().Height();
  const float hidden = std::max(_content->Height() - seen, 0.0F);
  _view->StopMovement();
  _view->SetContentAnchoredPosition(
      {_content->AnchoredPosition().X, std::clamp(_middleOfCurrent - seen / 2, 0.0F, hidden)});
}

LevelCardBehaviour& LevelCardSlotGridCollection::CardAt(size_t index) {
  while (_spawned.size() <= index)
    _spawned.push_back(&Platform::Copy(*_card, &_content->Object()));
  return *_spawned[index];
}

void LevelCardSlotGridCollection::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_view, _content, _currentCard, _gap));
  fields.Template(FIELDS(_card));
}

}  // namespace Brannick::Ui
