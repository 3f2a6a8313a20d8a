#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "base/callback.h"
#include "model/heroes/ascend_auto_fill.h"
#include "model/records/reward_entry_slot.h"
#include "platform/scene/handle.h"
#include "ui/cards/heroes/hero_slots.h"
#include "ui/toolkit/popups/confirmation_popup.h"

namespace Brannick::Ui {

class CollectBadge;

// A badge on buttons that open AutoAscendPopup. It shows that an ascension is possible.
class AutoAscendBadge : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<CollectBadge> _badge;
};

// A question that the player may close without an answer.
struct AscendWarningConfig : ConfirmationPopup::Config {
  static constexpr auto Screen = PanelType::AscendWarningPopup;
  bool ShowClosePopupButton = false;
};
class AscendWarningPopup : public PanelOn<ConfirmationPopup, AscendWarningConfig> {
 public:
  void OnCloseButtonClicked();
  void OnSystemBackButtonPressed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(AscendWarningConfig& config) override;

 private:
  Platform::Handle<MultiSwitch> _closePopupButtonStateSwitch;
};

// A possible ascension: the main hero, the heroes who are given up for him, and the result.
class AscendPossibilitySelectableGridCollectionSlot
    : public SelectableGridCollectionSlot<Model::AscendAutoFill::AscendPossibility> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<HeroInstanceCardBehaviour> _mainCard;
  Platform::Handle<HeroInstanceCardBehaviour> _firstSlot;
  Platform::Handle<HeroInstanceCardBehaviour> _secondSlot;
  Platform::Handle<HeroInstanceCardBehaviour> _finalSlot;
};
using AscendPossibilitySlotGridCollection =
    CollectionOf<AscendPossibilitySelectableGridCollectionSlot>;
using AscendPossibilitySelectableGridCollectionExtension =
    SelectableGridCollectionExtension<Model::AscendAutoFill::AscendPossibility>;

struct AutoAscendPopupConfig {
  static constexpr auto Screen = PanelType::AutoAscend;
  Base::Callback<void()> OnAscend;  // called when the ascension begins
};

// Ascends many heroes at once. All possible ascensions are selected at first.
class AutoAscendPopup : public PanelOf<AutoAscendPopupConfig> {
 public:
  using Possibility = std::shared_ptr<Model::AscendAutoFill::AscendPossibility>;
  using Possibilities = std::vector<Possibility>;

  AutoAscendPopup() : PanelOf({.IsFullScreen = false}) {}
  void OnClickAscend();
  void Close() override;
  // Returns an id for all ascensions that the player confirms together.
  static std::string MakeAscendId();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void Setup(AutoAscendPopupConfig& config) override;

 private:
  struct Sending;

  void OnSelected(const Possibility& possibility, bool isSelected);
  void SendAscendData(const Possibilities& chosen);
  static void Finish(const std::shared_ptr<Sending>& sending);

  Platform::Handle<AscendPossibilitySlotGridCollection> _grid;
  Platform::Handle<MultiSwitch> _button;
  Platform::Handle<MultiSwitch> _emptySwitch;

  // Set at run time, not by layouts.
  Possibilities _selected;
  bool _waitingForResponse = false;
};

}  // namespace Brannick::Ui
