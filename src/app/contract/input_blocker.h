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

// Swallows all input while the game waits. Everybody who blocks does so in an object's name; the
// block ends when it is released in that name, or with the object.
class IInputBlocker {
 public:
  using Holder = const Base::Living&;

  virtual ~IInputBlocker() = default;

  virtual void Block(InputBlockReason reason, Holder blockingObject) = 0;
  // While the server is awaited.
  virtual void BlockNetwork(Holder blockingObject) = 0;
  virtual void Unblock(Holder blockingObject) = 0;
  virtual void ForceUnblockAll() = 0;
  virtual bool IsBlocking() const = 0;
  virtual bool IsWaitingForServerResponseVisible() const = 0;
};

}  // namespace Brannick
