#pragma once

#include <string_view>

// Drafts are versions of the static data that only developers see who have subscribed to them.
namespace Brannick::Data {

class LocalDataManager;

// Returns the part after the last slash.
std::string_view GetDraftNameFromBranch(std::string_view branch);

// Subscribes to the draft that is named like the build's branch, when a new version of a
// developer's build first starts.
void FollowBranch(LocalDataManager& localData);

}  // namespace Brannick::Data
