#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"
#include "app/contract/scene_object.h"
#include "base/callback.h"
#include "base/enum_names.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
class Sprite;
}  // namespace Platform
namespace Brannick::Ui {
class MultiSwitch;
}

namespace Brannick::App {

// The kind of card that a loading panel shows while the next screen gets ready.
enum class LoadingPanelType : int32_t { Unknown, Hint, Hero };
constexpr auto EnumNames(LoadingPanelType) {
  using enum LoadingPanelType;
  return std::to_array<Base::EnumEntry>({{Unknown, "Unknown"}, {Hint, "Hint"}, {Hero, "Hero"}});
}

struct LoadingPanelConfig {
  LoadingPanelType Type = LoadingPanelType::Unknown;
  std::shared_ptr<Platform::Sprite> Sprite;
  std::string TitleTag;
  std::string DescriptionTag;

  void Describe(Platform::Fields& fields);
};

// All cards for the loading panel.
class LoadingPanelsConfig : public ExtendedBehaviour {
 public:
  // Returns a random card, or null if there are none. A higher `chance`, from 0 to 1, makes cards
  // of `type` more likely.
  const LoadingPanelConfig* GetRandomLoadingPanel(LoadingPanelType type, float chance) const;

  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<LoadingPanelConfig> _panels;
};

// Determines which kind of card is shown between which screens.
class LoadingPanelsManagerExtension : public SceneObject {
 public:
  struct LoadingPanelTypeConfig {
    PanelType PreviousPanelType = PanelType::Unknown;
    PanelType CurrentPanelType = PanelType::Unknown;
    App::LoadingPanelType LoadingPanelType = App::LoadingPanelType::Unknown;
    float Chance = 0;

    void Describe(Platform::Fields& fields);
  };

  // Returns null if no card is set for these two screens.
  const LoadingPanelTypeConfig* GetLoadingPanelConfig(PanelType current, PanelType previous) const;
  App::LoadingPanelType GetLoadingPanelType(PanelType current, PanelType previous) const;
  float GetLoadingPanelChance(PanelType current, PanelType previous) const;

  void Describe(Platform::Fields& fields) override;

 private:
  std::vector<LoadingPanelTypeConfig> _types;
};

// Shows a card over the whole screen, for at least `_minimumShowTime` and until the next screen has
// loaded its assets.
class LoadingPanelBehaviour : public SceneObject {
 public:
  using Action = Base::Callback<void()>;

  bool IsVisible() const;
  void Show(const LoadingPanelConfig& card, Action onFinish, PanelSetupConfigPointer nextPanel);
  // Sets what to call when the card closes, and which screen's assets the card waits for.
  void SetupFinishAction(Action onFinish, PanelSetupConfigPointer nextPanel);
  void Close();

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Routine CloseWhenReady();

  Platform::Handle<Platform::Label> _titleLabel;
  Platform::Handle<Platform::Label> _descriptionLabel;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;
  Platform::Handle<Ui::MultiSwitch> _visibleSwitch;
  float _minimumShowTime = 3;

  // Set at run time, not by layouts.
  Platform::RoutineHandle _closing;
  Action _onFinish;
  PanelSetupConfigPointer _nextPanel;
};

// Shows a card between two screens, if there is one for them.
class LoadingPanelsManager : public SceneObject {
 public:
  using Action = LoadingPanelBehaviour::Action;
  struct Switch {
    PanelType Current;
    PanelType Previous;
  };

  bool IsVisible() const { return _loadingPanel && _loadingPanel->IsVisible(); }
  // If the layout has no loading panel, logs a warning and returns null.
  LoadingPanelBehaviour* LoadingPanel() const;
  void TryShowLoadingPanel(Switch panels, Action onFinish, PanelSetupConfigPointer nextPanel);
  void ShowLoadingPanel(LoadingPanelType type, Switch panels, Action onFinish,
                        PanelSetupConfigPointer nextPanel);

  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<LoadingPanelsConfig> _config;
  Platform::Handle<LoadingPanelsManagerExtension> _extension;
  Platform::Handle<LoadingPanelBehaviour> _loadingPanel;
};

}  // namespace Brannick::App
