#include "framework/core/kernel/code_statics.h"

namespace Ostrel::Core {

// The developer tools have a definition of their own, which replaces this one.
[[gnu::weak]] bool CodeStatics::IsDevelopmentBuild() {
  return false;
}

}  // namespace Ostrel::Core
