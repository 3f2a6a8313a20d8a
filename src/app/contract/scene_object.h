#pragma once

#include <optional>
#include <string_view>

#include "app/contract/extended_behaviour.h"
#include "app/contract/forward.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "base/callback.h"

namespace Brannick {

// A scene component with access to the services of the game. Before the main screen exists and
// while the game restarts, some services are missing. Requests, screens and sounds that need them
// are silently dropped.
class SceneObject : public ExtendedBehaviour {
 public:
  // The services of this run, for screens and their parts. Objects of the main scene are created
  // after the services and destroyed before them.
  static Brannick::ServiceLocator& Services();
  // For components that are also used in the loading scenes. Null before the game has begun to
  // load, and while it restarts.
  static Brannick::ServiceLocator* ServiceLocator();
  static IGameMaster* GameMaster();

 protected:
  // Sends a request to the game server. The handlers are only called while this component exists:
  //
  //   Send<Net::ClaimQuestRewardRequest>(quest.Id()).Then([this] { Refresh(); });
  template <class Request, class... Values>
  Reply Send(Values&&... values) const {
    const auto* const services = ServiceLocator();
    if (!services) return {};
    return Brannick::Send<Request>(*services, this, std::forward<Values>(values)...);
  }
  // Sends a request that was created elsewhere.
  Reply Send(Net::RequestPointer request) const;

  // Opens a screen by its config, or by its type:
  //
  //   Open(LetterConfig{.Shown = letter});
  //   Open(PanelType::MainScreen, {.Tab = MainScreenType::Shop});
  void Open(PanelOpening opening, PanelOptions options = {}) const;
  // Shows a short message. `tag` is the key of its translation.
  void Toast(std::string_view tag) const;
  // Plays one of the sounds of app/contract/sounds.h, such as Sounds::Coins.
  void PlaySound(std::string_view sound) const;
};

}  // namespace Brannick
