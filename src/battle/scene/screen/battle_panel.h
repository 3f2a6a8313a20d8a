#pragma once

#include <memory>

#include "app/contract/panel_behaviour.h"
#include "battle/scene/forward.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/tables/static/levels.h"
#include "platform/scene/handle.h"
#include "tutorials/tooltips/tutorial_tooltips.h"
#include "ui/cards/upwards.h"
#include "ui/toolkit/analytics_screens_sender.h"

namespace Brannick::Setup {
struct VanticBattleGameConfig;
}

namespace Brannick::BattleScene {

// The battle screen. It begins with a preview of both sides, in which the player chooses his team,
// and then shows the fight. If it is opened without a configuration, it plays a dummy battle for
// developers.
class BattlePanel : public PanelOf<Setup::VanticBattleGameConfig>,
                    public Ui::IBattlePanel,
                    public ITutorialBattleScreen {
 public:
  // A developer setting. If it exists, the next battle screen starts the last stored battle again.
  static constexpr std::string_view LAUNCH_LAST_BATTLE_KEY = "LAUNCH_LAST_BATTLE";

  BattleScene::VanticGameController& VanticGameController() const { return *_vanticGameController; }
  // The legend that shows which colour beats which. When a tutorial about it ends, the legend flies
  // from the tutorial's tooltip to its own place.
  const Platform::Handle<Platform::RectTransform>& ElementsTooltip() const override {
    return _elementsTooltip;
  }
  bool IsHeroInstanceAllowedInCurrentBattle(const Model::IHeroInstance& hero) const override;

  using PanelBehaviour::Close;
  void Close() override;
  void OnPanelHide() override;
  void OnSystemBackButtonPressed() override;
  void OnDestroyed() override;

  // For developers: this function and the next one make the game open the last stored battle at its
  // next start. The next one also repeats the battle's moves. Both return false without the
  // developer tools.
  bool DEBUG_LaunchLastBattle() const;
  bool DEBUG_LaunchLastBattleWithReplay() const;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void Setup(Setup::VanticBattleGameConfig& config) override;

 private:
  using GameConfigPointer = std::shared_ptr<Setup::VanticBattleGameConfig>;

  // Selects the team that the player uses in levels of this type.
  static void ChooseTeam(Tables::LevelType levelType);
  bool LaunchDebug();
  void LaunchTestBattle();
  void OnScreenLoaded(const IPanelsManager::PanelLoadedEventArgs& args);
  void OnClosed();
  static void AllowPopupsAndBanners();

  Platform::Handle<BattleScene::VanticGameController> _vanticGameController;
  Platform::Handle<Platform::RectTransform> _elementsTooltip;

  // Set at run time, not by layouts.
  // The configuration with which the screen was opened.
  std::weak_ptr<Setup::VanticBattleGameConfig> _shownConfig;
};

// Tells the analytics services which kind of battle the player visits.
class BattleAnalyticsSender : public Ui::AnalyticsScreensSender {
 public:
  void Send() override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<BattlePanel> _battlePanel;
};

}  // namespace Brannick::BattleScene
