#pragma once

#include <optional>
#include <string_view>

#include "app/contract/extended_behaviour.h"
#include "app/contract/forward.h"
#include "app/contract/game_response.h"
#include "app/contract/panels_manager.h"
#include "net/contract/network_communicator.h"

namespace Brannick {

// A scene component that reaches the services of the game. What it asks of one that isn't there,
// before the main screen or while the game restarts, is silently dropped.
class SceneObject : public ExtendedBehaviour {
 public:
  // Null without a game master.
  static Brannick::ServiceLocator* ServiceLocator();
  static IGameMaster* GameMaster();

 protected:
  using GameCommunicator = Net::INetworkCommunicator<FlatBuffersNetworkResponse>;
  // Is given null when the server answered with an error text.
  using Answer = Base::Callback<void(const std::shared_ptr<FlatBuffersNetworkResponse>&)>;

  // The answer's tables are in the data root before the handler is called. Handlers that name this
  // component end with it:
  //
  //   Send(std::make_shared<ClaimQuestRewardRequest>(...), {this, &QuestCard::OnClaimed});
  void Send(Net::RequestPointer request, Answer onAnswered = {}) const;

  void ShowPanel(PanelType type, PanelSetupConfigPointer config = nullptr,
                 IPanelsManager::PanelLoadedDelegate onPanelLoaded = {},
                 std::optional<PanelTab> tab = std::nullopt) const;
  // Shows the translated text of the tag for a moment.
  void Toast(std::string_view tag) const;
};

}  // namespace Brannick
