#include "tests/support/platform/locked_folder.h"

#include <linux/capability.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;

// Switches the capability that lets root write anywhere.
void SetMayWriteAnywhere(bool may) {
  __user_cap_header_struct header{.version = _LINUX_CAPABILITY_VERSION_3, .pid = 0};
  __user_cap_data_struct rights[2] = {};
  if (syscall(SYS_capget, &header, rights) != 0) return;
  constexpr unsigned right = 1U << CAP_DAC_OVERRIDE;
  rights[0].effective =
      may ? rights[0].effective | (rights[0].permitted & right) : rights[0].effective & ~right;
  syscall(SYS_capset, &header, rights);
}

}  // namespace

LockedFolder::LockedFolder(fs::path folder) : _folder(std::move(folder)) {
  fs::permissions(_folder, fs::perms::owner_read | fs::perms::owner_exec);
  SetMayWriteAnywhere(false);
}

LockedFolder::~LockedFolder() {
  SetMayWriteAnywhere(true);
  fs::permissions(_folder, fs::perms::owner_all);
}
