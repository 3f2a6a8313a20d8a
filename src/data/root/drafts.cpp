/*
 * Names a draft after the build's branch and subscribes each new version to it once.
 */
#include "data/root/drafts.h"

#include "app/contract/app_info.h"
#include "data/root/local_data_manager.h"

namespace Brannick::Data {

std::string_view GetDraftNameFromBranch(std::string_view branch) {
  // Without a slash, npos + 1 wraps to 0 and the whole name is kept; "feature/shop" gives "shop".
  return branch.substr(branch.rfind('/') + 1);
}

void FollowBranch(LocalDataManager& localData) {
  const std::string version(AppInfo::AppVersion());
  if (GameVersion::IsMasterBranch() || localData.LastDraftSetupVersion().Get() == version) return;
  const std::string name(GetDraftNameFromBranch(GameVersion::GetBuildBranch()));
  localData.DataDrafts().Set(name.empty() ? std::set<std::string>() : std::set{name});
  localData.LastDraftSetupVersion().Set(version);
}

}  // namespace Brannick::Data
