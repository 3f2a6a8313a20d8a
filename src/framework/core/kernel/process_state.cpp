/*
 * Holds the one current ProcessState and replaces it on a reset, which invalidates references from
 * Current.
 */
#include "framework/core/kernel/process_state.h"

#include "framework/core/kernel/kernel.h"

namespace Ostrel::Kernel {
namespace {

std::unique_ptr<ProcessState> current = std::make_unique<ProcessState>();

}  // namespace

ProcessState& ProcessState::Current() {
  return *current;
}

void ProcessState::Reset() {
  // Destroys the old state before the new one is created, so they never coexist.
  current = nullptr;
  current = std::make_unique<ProcessState>();
}

ProcessState::ProcessState() = default;
ProcessState::~ProcessState() = default;

}  // namespace Ostrel::Kernel
