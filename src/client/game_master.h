#pragma once

#include <memory>

#include "framework/core/kernel/container.h"
#include "framework/core/kernel/game_master_base.h"
#include "framework/core/log/ostrel_logger.h"

namespace Client {

// Takes the game over from the kernel and shows what the run logs in the engine's log.
class GameMaster final : public Ostrel::Kernel::GameMasterBase, public Ostrel::Core::IOstrelInject {
 public:
  void LoadGame(Ostrel::Core::IDependencyInjector& dependencyInjector) override;
  void OstrelInject(Ostrel::Core::IContainer& container) override;

 private:
  static constexpr int KeepOldLogFilesAmount = 3;

  std::shared_ptr<Ostrel::Core::OstrelLogger> _logger;
  Base::Subscription _shownLines;
};

}  // namespace Client
