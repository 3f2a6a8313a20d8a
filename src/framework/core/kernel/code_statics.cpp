#include "framework/core/kernel/code_statics.h"

namespace Ostrel::Core {

// The developer tools contain another definition, which replaces this one.
[[gnu::weak]] bool CodeStatics::IsDevelopmentBuild() {
  return false;
}

}  // namespace Ostrel::Core
