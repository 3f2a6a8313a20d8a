/*
 * Keeps the current game master and the quit flag in ProcessState, where the static methods read
 * them. OnAwake registers the component before CustomAwake runs, so Instance() already works
 * there.
 */
#include "framework/core/kernel/game_master_base.h"

#include "framework/core/kernel/process_state.h"

namespace Ostrel::Kernel {

GameMasterBase* GameMasterBase::Instance() {
  return ProcessState::Current().GameMaster.Get();
}

bool GameMasterBase::IsExiting() {
  return ProcessState::Current().IsExiting;
}

void GameMasterBase::OnAwake() {
  ProcessState::Current().GameMaster = this;
  CustomAwake();
}

void GameMasterBase::OnDestroyed() {
  auto& instance = ProcessState::Current().GameMaster;
  // If a newer game master has already registered itself, destroying the old one must not clear
  // it.
  if (instance == this) instance = nullptr;
}

void GameMasterBase::OnApplicationQuit() {
  ProcessState::Current().IsExiting = true;
}

}  // namespace Ostrel::Kernel
