#pragma once

#include <string_view>

// Drafts are versions of the static data that only those developers play with who have subscribed
// to them.
namespace Brannick::Data {

class LocalDataManager;

// What stands after the last slash.
std::string_view GetDraftNameFromBranch(std::string_view branch);

// Each new version of a developer's build begins with the draft that is named like its branch.
void FollowBranch(LocalDataManager& localData);

}  // namespace Brannick::Data
