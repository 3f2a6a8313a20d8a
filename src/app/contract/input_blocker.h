#pragma once

#include <array>
#include <cstdint>

#include "base/enum_names.h"
#include "base/liveness.h"

namespace Brannick {

enum class InputBlockReason : int32_t {
  GeneralLoading,
  WaitingForAnimation,
  StaticDataUpdate,
  Payment
};
constexpr auto EnumNames(InputBlockReason) {
  using enum InputBlockReason;
  return std::to_array<Base::EnumEntry>({{GeneralLoading, "GeneralLoading"},
                                         {WaitingForAnimation, "WaitingForAnimation"},
                                         {StaticDataUpdate, "StaticDataUpdate"},
                                         {Payment, "Payment"}});
}

// Blocks all input while the game waits. Each block belongs to an object, and ends when it is
// released for this object or when the object is destroyed.
class IInputBlocker {
 public:
  using Holder = const Base::Living&;

  virtual ~IInputBlocker() = default;

  virtual void Block(InputBlockReason reason, Holder blockingObject) = 0;
  // Blocks input while the game waits for the server.
  virtual void BlockNetwork(Holder blockingObject) = 0;
  virtual void Unblock(Holder blockingObject) = 0;
  virtual void ForceUnblockAll() = 0;
  virtual bool IsBlocking() const = 0;
  virtual bool IsWaitingForServerResponseVisible() const = 0;
};

}  // namespace Brannick
