#include "framework/core/kernel/code_statics.h"

// Programs that contain this file are development builds.
bool Ostrel::Core::CodeStatics::IsDevelopmentBuild() {
  return true;
}
