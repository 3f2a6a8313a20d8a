/*
 * Looks through the modules loaded into the process for one whose file name, in lower case, starts
 * with "nunit.framework", and keeps the answer.
 */
#include "framework/core/utils/unit_test_detector.h"

#include <link.h>

#include <string_view>

#include "base/text.h"

namespace Ostrel::Core::Utils::UnitTestDetector {
namespace {

int IsTestFramework(dl_phdr_info* module, size_t, void*) {
  const std::string_view path = module->dlpi_name ? module->dlpi_name : "";
  // Without a slash, rfind returns npos, and npos + 1 wraps to 0, so the whole path is compared.
  return Base::ToLower(path.substr(path.rfind('/') + 1)).starts_with("nunit.framework");
}

}  // namespace

bool IsRunningFromNUnit() {
  static const bool isRunning = dl_iterate_phdr(IsTestFramework, nullptr) != 0;
  return isRunning;
}

}  // namespace Ostrel::Core::Utils::UnitTestDetector
