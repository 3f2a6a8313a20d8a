#include "tests/support/paths.h"

std::filesystem::path ProjectFolder() {
  return PROJECT_FOLDER;
}

std::filesystem::path BuildFolder() {
  return BUILD_FOLDER;
}
