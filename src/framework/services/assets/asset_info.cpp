/*
 * Reads the type, the bundle name and the hash of an asset from its file name alone, without
 * opening the file. The constructor sets the type from the file extension. The name rules share
 * FindHash to locate the hash, and GetAssetBundleName peels off the other parts one after the
 * other.
 */
#include "framework/services/assets/asset_info.h"

#include <algorithm>

#include "base/format.h"
#include "base/text.h"

namespace Ostrel::Vantic::Assets {
namespace {

constexpr std::string_view kBundleSuffix = ".vantic3d";
constexpr size_t kHashLength = 32;

constexpr bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}
constexpr bool IsHashDigit(char c) {
  return IsDigit(c) || (c >= 'a' && c <= 'f');
}

AssetInfo::AssetType TypeOf(std::string_view fileName) {
  using enum AssetInfo::AssetType;
  const std::string name = Base::ToLower(fileName);
  if (name.ends_with(".bank")) return SoundBank;
  if (name.ends_with(".png")) return Png;
  return name.ends_with(kBundleSuffix) ? Bundle : Unknown;
}

// Returns the position of the underscore before the first hash, or npos.
size_t FindHash(std::string_view name) {
  for (size_t at = name.find('_'); at != name.npos; at = name.find('_', at + 1)) {
    // Near the end of the name, this is shorter than 32 characters, and the size check rejects it.
    // Capital letters don't count as hash digits.
    const std::string_view hash = name.substr(at + 1, kHashLength);
    if (hash.size() == kHashLength && std::ranges::all_of(hash, IsHashDigit)) return at;
  }
  return name.npos;
}

// Removes a version such as "1.0.0.4_" with this many numbers. If there is none, returns the name
// unchanged.
std::string_view WithoutVersion(std::string_view name, int numbers) {
  std::string_view rest = name;
  for (int i = 1; i <= numbers; ++i) {
    const size_t digits = std::ranges::find_if_not(rest, IsDigit) - rest.begin();
    if (digits == 0 || digits == rest.size()) return name;
    if (rest[digits] != (i < numbers ? '.' : '_')) return name;
    rest.remove_prefix(digits + 1);
  }
  return rest;
}

}  // namespace

// The type is read from the member, because the parameter has already been moved from. This relies
// on `FileName` being declared before `Type`.
AssetInfo::AssetInfo(uint64_t id, std::string fileName)
    : ID(id), FileName(std::move(fileName)), Type(TypeOf(FileName)) {}

std::string AssetInfo::ToString() const {
  return Base::Format("ID:{0}\nFileName:{1}\nType:{2}", ID, FileName, Type);
}

namespace AssetNameRules {

std::string RemoveHashAndBundleSuffix(std::string_view fileName) {
  std::string name(fileName);
  for (size_t at; (at = name.find(kBundleSuffix)) != name.npos;)
    name.erase(at, kBundleSuffix.size());
  for (size_t at; (at = FindHash(name)) != name.npos;)
    name.erase(at, 1 + kHashLength);
  return name;
}

std::string GetAssetBundleName(std::string_view fileName) {
  const std::string full = RemoveHashAndBundleSuffix(fileName);
  std::string_view name = full;
  for (const std::string_view kind : {"i_", "a_", "null_"}) {
    if (!name.starts_with(kind)) continue;
    name.remove_prefix(kind.size());
    break;
  }
  // Tries four numbers, then three, so "1.2.3_home" also becomes "home". The result is copied
  // because `name` points into the local `full`.
  return std::string(WithoutVersion(WithoutVersion(name, 4), 3));
}

// The result points into `fileName` and is valid only as long as those characters are.
std::string_view GetHash(std::string_view fileName) {
  const size_t at = FindHash(fileName);
  return at == fileName.npos ? std::string_view() : fileName.substr(at + 1, kHashLength);
}

bool IsPlainFileName(std::string_view fileName) {
  // The explicit length of 3 includes the null character in the search; without it, the list would
  // end before that character.
  return !fileName.empty() && fileName != "." && fileName != ".." &&
         fileName.find_first_of(std::string_view("/\\\0", 3)) == fileName.npos;
}

}  // namespace AssetNameRules

}  // namespace Ostrel::Vantic::Assets
