#pragma once

#include <string_view>

// Drafts are versions of the static data that only developers can get, by subscribing to them.
namespace Brannick::Data {

class LocalDataManager;

// Returns the part after the last slash.
std::string_view GetDraftNameFromBranch(std::string_view branch);

// Called at each start of a developer's build. If the build is a new version, subscribes to the
// draft that is named like the build's branch, and to no other. Does nothing on the master branch.
void FollowBranch(LocalDataManager& localData);

}  // namespace Brannick::Data
