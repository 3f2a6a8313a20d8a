#pragma once

#include <optional>
#include <string_view>

#include "app/contract/extended_behaviour.h"
#include "app/contract/forward.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "base/callback.h"

namespace Brannick {

// A scene component that reaches the services of the game. What it asks of one that isn't there,
// before the main screen or while the game restarts, is silently dropped.
class SceneObject : public ExtendedBehaviour {
 public:
  // The services of this run, for screens and their parts: those of the main scene come after the
  // services and go before them.
  static Brannick::ServiceLocator& Services();
  // For what also stands in the loading scenes: null before the game has begun to load, and while
  // it restarts.
  static Brannick::ServiceLocator* ServiceLocator();
  static IGameMaster* GameMaster();

 protected:
  // Asks the game server. The handlers end with this component:
  //
  //   Send<Net::ClaimQuestRewardRequest>(quest.Id()).Then([this] { Refresh(); });
  template <class Request, class... Values>
  Reply Send(Values&&... values) const {
    const auto* const services = ServiceLocator();
    if (!services) return {};
    return Brannick::Send<Request>(*services, this, std::forward<Values>(values)...);
  }
  // For a request that was made elsewhere.
  Reply Send(Net::RequestPointer request) const;

  // Opens a screen by what it is given, or by its number:
  //
  //   Open(LetterConfig{.Shown = letter});
  //   Open(PanelType::MainScreen, {.Tab = MainScreenType::Shop});
  void Open(PanelOpening opening, PanelOptions options = {}) const;
  // Shows the translated text of the tag for a moment.
  void Toast(std::string_view tag) const;
  // One of app/contract/sounds.h, such as Sounds::Coins.
  void PlaySound(std::string_view sound) const;
};

}  // namespace Brannick
