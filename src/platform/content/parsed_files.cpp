#include "platform/content/parsed_files.h"

#include <filesystem>
#include <string>
#include <unordered_map>

#include "platform/device/host.h"

namespace Platform {
namespace {

struct ParsedFile {
  std::filesystem::file_time_type Written;  // layouts may be edited while the game runs
  std::shared_ptr<const std::vector<ContentObject>> Objects;
};

}  // namespace

std::shared_ptr<const std::vector<ContentObject>> ParsePackedFile(std::string_view name) {
  static std::unordered_map<std::string, ParsedFile> known;
  const PackedFiles& files = Host::Current().Packed();
  const auto written = files.WrittenAt(name);
  if (!written) return nullptr;
  ParsedFile& file = known[(files.Folder() / name).native()];
  if (!file.Objects || file.Written != *written) {
    file.Objects = std::make_shared<const std::vector<ContentObject>>(
        ParseContent(files.ReadText(name), name));
    file.Written = *written;
  }
  return file.Objects;
}

}  // namespace Platform
