#include "tutorials/tooltips/tutorial_tooltips.h"

#include <algorithm>

#include "app/contract/audio.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "model/texts/localization.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick {
namespace {

const Platform::Registered<TutorialTooltipWithMessage, TutorialTooltipColorBomb,
                           TutorialBlocksTooltip, TutorialLegendTooltip>
    registered;

// The sorting order of tooltips: above the blocker and the objects that a step highlights, but
// below the hand.
constexpr int kOrder = 7500;

std::string AmountText(const TutorialBlocksTooltipConfig& config) {
  if (config.MinAmount == config.MaxAmount) return Base::Format("{0}", config.MinAmount);
  if (config.MaxAmount <= 0) return Base::Format("+{0}", config.MinAmount);
  return Base::Format("{0} ~{1}", config.MinAmount, config.MaxAmount);
}

}  // namespace

void TutorialTooltipWithMessage::Setup(TutorialTooltipConfig& config) {
  StopVoice();
  _text->SetText(config.TranslationTag.empty()
                     ? ""
                     : Services().Localization()->Translate(config.TranslationTag));
  _content->SetAnchoredPosition(config.AnchoredPosition);
  _hasButton = config.ButtonEnabled;
  _buttonSwitch->SetState(_hasButton);
  _voiceOver = config.VoiceOver;
  if (_voiceOver != 0) Services().AudioManager()->PlaySound(_voiceOver, this);
}

void TutorialTooltipWithMessage::StopVoice() {
  const uint64_t voice = std::exchange(_voiceOver, 0);
  if (voice != 0) Services().AudioManager()->StopSound(voice, this);
}

void TutorialTooltipWithMessage::OnPanelHide() {
  StopVoice();
  PanelOf::OnPanelHide();
}

bool TutorialTooltipWithMessage::SetSortingLayerID(int /*sortingLayerId*/) {
  Platform::Canvas& canvas = *MainCanvas();
  canvas.SetOverridesSorting(true);
  canvas.SetSortingLayerName("Tutorial");
  canvas.SetSortingOrder(kOrder);
  return true;
}

void TutorialTooltipWithMessage::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  // in layouts without a backdrop, the player can still tap highlighted objects
  fields.Optional(FIELDS(_backdrop));
  fields(FIELDS(_content, _text, _buttonSwitch));
}

void TutorialTooltipColorBomb::Color::Describe(Platform::Fields& fields) {
  fields(FIELDS(ElementColor, ColorValue));
}

Platform::Color TutorialTooltipColorBomb::GetColor(Core::Battle::ElementColor elementColor) const {
  const auto found = std::ranges::find(_colors, elementColor, &Color::ElementColor);
  return found == _colors.end() ? Platform::Color{0, 0, 0, 1} : found->ColorValue;
}

void TutorialTooltipColorBomb::SetColor(Core::Battle::ElementColor elementColor) const {
  for (const auto& graphic : _graphics)
    graphic->SetColor(GetColor(elementColor));
}

void TutorialTooltipColorBomb::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_graphics, _colors));
}

void TutorialBlocksTooltip::Setup(TutorialTooltipConfig& config) {
  TutorialTooltipWithMessage::Setup(config);
  const auto* const blocks = dynamic_cast<const TutorialBlocksTooltipConfig*>(&config);
  if (!blocks) return;
  _amount->SetText(AmountText(*blocks));
  // The first tile is in the middle, and the others are beside it in pairs. For an even number, one
  // more tile is used, and the first one is hidden.
  const auto shown = static_cast<size_t>(blocks->MinAmount / 2 * 2 + 1);
  const auto color = static_cast<int>(blocks->Color);
  for (size_t i = 0; i < _blocks.size(); ++i) {
    _blocks[i]->Object().SetActive(i < shown);
    if (i < shown) _blocks[i]->SetState(color);
  }
  _firstBlock->SetEnabled(blocks->MinAmount % 2 != 0);
  _typeSwitch->SetState(static_cast<int>(blocks->Type));
  _colorSwitch->SetState(color);
  if (blocks->Type == TutorialBlocksTooltipType::ColorBomb) _colorBomb->SetColor(blocks->Color);
}

void TutorialBlocksTooltip::Describe(Platform::Fields& fields) {
  TutorialTooltipWithMessage::Describe(fields);
  fields(FIELDS(_amount, _blocks, _firstBlock, _colorBomb, _typeSwitch, _colorSwitch));
}

void TutorialLegendTooltip::Close() {
  const auto battle = Services().PanelsManager()->GetVisiblePanelByType(PanelType::Battle);
  const auto* const screen =
      battle ? dynamic_cast<const ITutorialBattleScreen*>(battle->PanelBehaviour()) : nullptr;
  if (!screen) {
    GLog::Error("TutorialLegendTooltip: can't find running BattlePanel");
    return;
  }
  if (const auto& legend = screen->ElementsTooltip()) {
    Platform::Tween::KillAllOf(*legend, true);  // ends an earlier flight at its target
    const Platform::Vector3 place = legend->Position();
    const Platform::Vector2 size = legend->SizeDelta();
    legend->SetPosition(_legendImage->Position());
    legend->SetSizeDelta(_legendImage->SizeDelta());
    Platform::Tweens::Position(*legend, place, _animationDuration);
    Platform::Tweens::Size(*legend, size, _animationDuration);
  }
  TutorialTooltipWithMessage::Close();
}

void TutorialLegendTooltip::Describe(Platform::Fields& fields) {
  TutorialTooltipWithMessage::Describe(fields);
  fields(FIELDS(_legendImage, _animationDuration));
}

}  // namespace Brannick
