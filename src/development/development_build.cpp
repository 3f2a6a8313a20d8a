#include "framework/core/kernel/code_statics.h"

// Whatever program has this file in it is a development build.
bool Ostrel::Core::CodeStatics::IsDevelopmentBuild() {
  return true;
}
