#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "base/enum_names.h"
#include "battle/engine/core/element_color.h"
#include "platform/math/vector.h"

namespace Platform {
class Graphic;
class Label;
class RectTransform;
}  // namespace Platform

namespace Brannick {

namespace Ui {
class MultiSwitch;
class MultiSwitchBroadcast;
}  // namespace Ui

// The configuration with which scripts open a tooltip.
struct TutorialTooltipConfig {
  virtual ~TutorialTooltipConfig() = default;

  std::string TranslationTag;
  Platform::Vector2 AnchoredPosition;  // from the middle of the screen
  bool ButtonEnabled = false;          // whether the player can close it
  uint64_t VoiceOver = 0;
};

// The bomb that a group of tiles makes.
enum class TutorialBlocksTooltipType : int32_t { ColorBomb, CrossBomb, VertHorBomb, RoundBomb };
constexpr auto EnumNames(TutorialBlocksTooltipType) {
  using enum TutorialBlocksTooltipType;
  return std::to_array<Base::EnumEntry>({{ColorBomb, "ColorBomb"},
                                         {CrossBomb, "CrossBomb"},
                                         {VertHorBomb, "VertHorBomb"},
                                         {RoundBomb, "RoundBomb"}});
}

struct TutorialBlocksTooltipConfig : TutorialTooltipConfig {
  TutorialBlocksTooltipType Type = TutorialBlocksTooltipType::ColorBomb;
  Core::Battle::ElementColor Color = Core::Battle::ElementColor::Red;
  // The size of the group. If `MaxAmount` is 0, any size from `MinAmount` on will do.
  int32_t MinAmount = 0;
  int32_t MaxAmount = 0;
};

// A message about the current step. It is drawn above everything that a tutorial blocks.
class TutorialTooltipWithMessage : public PanelOf<TutorialTooltipConfig> {
 public:
  TutorialTooltipWithMessage() : TutorialTooltipWithMessage(PanelType::TutorialTooltip) {}

  // Whether the player can close the message with a button. Otherwise, the tutorial's step closes
  // it.
  bool HasButton() const { return _hasButton; }

  void OnPanelHide() override;
  bool SetSortingLayerID(int sortingLayerId) override;
  // The message belongs to its step, so it doesn't appear again when the player returns to the
  // screen below it.
  bool IsDone() const override { return true; }

  void Describe(Platform::Fields& fields) override;

 protected:
  explicit TutorialTooltipWithMessage(Brannick::PanelType type)
      : PanelOf(type, {.IsFullScreen = false, .SendAnalytics = false, .AllowBackAction = false}) {}
  void Setup(TutorialTooltipConfig& config) override;

 private:
  void StopVoice();

  Platform::Handle<Platform::RectTransform> _content;
  Platform::Handle<Platform::Label> _text;
  Platform::Handle<Ui::MultiSwitch> _buttonSwitch;

  // Set at run time, not by layouts.
  bool _hasButton = false;
  uint64_t _voiceOver = 0;
};

// The bomb that destroys all tiles of a colour, on a background in that colour.
class TutorialTooltipColorBomb : public SceneObject {
 public:
  struct Color {
    Core::Battle::ElementColor ElementColor = Core::Battle::ElementColor::Red;
    Platform::Color ColorValue;

    void Describe(Platform::Fields& fields);
  };

  void SetColor(Core::Battle::ElementColor elementColor) const;
  // Returns black for a colour that the layout doesn't list.
  Platform::Color GetColor(Core::Battle::ElementColor elementColor) const;

  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<Platform::Handle<Platform::Graphic>> _graphics;
  std::vector<Color> _colors;
};

// Explains how many tiles make which bomb.
class TutorialBlocksTooltip : public TutorialTooltipWithMessage {
 public:
  TutorialBlocksTooltip() : TutorialTooltipWithMessage(PanelType::TutorialBlocksTooltip) {}

  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(TutorialTooltipConfig& config) override;

 private:
  Platform::Handle<Platform::Label> _amount;
  std::vector<Platform::Handle<Ui::MultiSwitch>> _blocks;
  Platform::Handle<Platform::Graphic> _firstBlock;
  Platform::Handle<TutorialTooltipColorBomb> _colorBomb;
  Platform::Handle<Ui::MultiSwitch> _typeSwitch;
  Platform::Handle<Ui::MultiSwitch> _colorSwitch;
};

// The part of the battle screen that tutorials use.
class ITutorialBattleScreen {
 public:
  virtual ~ITutorialBattleScreen() = default;
  virtual const Platform::Handle<Platform::RectTransform>& ElementsTooltip() const = 0;
};

// Explains the elements. When it closes, its picture flies to where the battle screen shows them.
class TutorialLegendTooltip : public TutorialTooltipWithMessage {
 public:
  TutorialLegendTooltip() : TutorialTooltipWithMessage(PanelType::TutorialLegendTooltip) {}

  using PanelBehaviour::Close;
  void Close() override;

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Platform::RectTransform> _legendImage;
  float _animationDuration = 1.5F;
};

}  // namespace Brannick
