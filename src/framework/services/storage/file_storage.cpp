#include "framework/services/storage/file_storage.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <mutex>
#include <shared_mutex>
#include <system_error>

#include "base/files.h"
#include "base/read_file.h"
#include "framework/core/kernel/process_state.h"
#include "platform/device/log.h"

namespace Ostrel::Vantic {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kTemporaryFolder = "unfinished";
constexpr std::string_view kByteOrderMark = "\uFEFF";

// Ignores errors, because files may appear and disappear during the iteration.
template <class Iterator>
std::vector<std::string> ListFiles(const fs::path& folder) {
  std::vector<std::string> files;
  std::error_code error, gone;
  for (Iterator entry(folder, error); !error && entry != Iterator(); entry.increment(error)) {
    if (entry->is_regular_file(gone)) files.push_back(entry->path().string());
  }
  return files;
}

}  // namespace

// The folder in which new files are written before they are moved into place. Unfinished files of
// an earlier process are deleted only once, because jobs may still be writing while the game
// restarts. If the disk isn't writable, the folder is missing, and then only saving fails, not the
// start of the game.
struct FileStorage::Folder {
  explicit Folder(const fs::path& root) : Temporary(root / kTemporaryFolder) {
    std::error_code error;
    fs::remove_all(Temporary, error);
    fs::create_directories(Temporary, error);
  }

  fs::path MakeTemporaryPath() { return Temporary / std::to_string(++Count); }

  static std::shared_ptr<Folder> Of(const fs::path& root) {
    using Folders = std::map<fs::path, std::shared_ptr<Folder>>;
    std::shared_ptr<Folder>& folder = Kernel::ProcessState::Current().Slot<Folders>()[root];
    if (!folder) folder = std::make_shared<Folder>(root);
    return folder;
  }

  const fs::path Temporary;
  std::atomic<int> Count = 0;
  // RemoveDirectory and MoveFile lock this exclusively. SaveFile only takes a shared lock, so that
  // files can be saved at the same time even if the disk is slow.
  std::shared_mutex Lock;
};

FileStorage::FileStorage(const fs::path& rootDirectory)
    : _rootDirectory(fs::absolute(rootDirectory / "").lexically_normal().parent_path()),
      _folder(Folder::Of(_rootDirectory)) {}

fs::path FileStorage::Find(std::string_view localPath) const {
  // The system would cut off the path at a null character.
  if (localPath.find('\0') != localPath.npos) return {};
  const fs::path path = (_rootDirectory / localPath).lexically_normal();
  const bool isInside = std::ranges::mismatch(_rootDirectory, path).in1 == _rootDirectory.end();
  return isInside ? path : fs::path();
}

fs::path FileStorage::Get(std::string_view localPath) const {
  fs::path path = Find(localPath);
  if (!path.empty()) return path;
  throw fs::filesystem_error("The file is outside the storage folder", localPath,
                             std::make_error_code(std::errc::operation_not_permitted));
}

std::string FileStorage::GetAbsolutePath(std::string_view localPath) const {
  return Find(localPath).string();
}

bool FileStorage::FileExists(std::string_view localPath) const {
  std::error_code error;
  return fs::is_regular_file(Find(localPath), error);
}

std::vector<std::string> FileStorage::GetAllFilesInDirectory(std::string_view localFolderPath,
                                                             bool isRecursive) const {
  const fs::path folder = Find(localFolderPath);
  return isRecursive ? ListFiles<fs::recursive_directory_iterator>(folder)
                     : ListFiles<fs::directory_iterator>(folder);
}

void FileStorage::SaveFile(std::string_view localPath, std::string_view text, Safety safety) {
  SaveFile(localPath, std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()),
           safety);
}

void FileStorage::SaveFile(std::string_view localPath, std::span<const uint8_t> bytes,
                           Safety safety) {
  if (localPath.empty()) return;
  const fs::path path = Get(localPath);
  const fs::path unfinished = _folder->MakeTemporaryPath();
  Base::WriteNewFile(unfinished, std::as_bytes(bytes), safety);
  const std::shared_lock lock(_folder->Lock);
  Base::MoveIntoPlace(unfinished, path, safety);
}

std::vector<uint8_t> FileStorage::LoadFile(std::string_view localPath) const {
  if (localPath.empty()) return {};
  return Base::ReadBytes(Get(localPath));
}

std::optional<std::string> FileStorage::LoadText(std::string_view localPath) const {
  if (localPath.empty()) return std::nullopt;
  try {
    std::string text = Base::ReadText(Get(localPath));
    if (text.starts_with(kByteOrderMark)) text.erase(0, kByteOrderMark.size());
    return text;
  } catch (const std::exception& error) {
    Platform::Log::Warning("Can't load file at PATH: " + std::string(localPath) +
                           " EXCEPTION:" + error.what());
    return std::nullopt;
  }
}

bool FileStorage::RemoveFile(std::string_view localPath) {
  return FileExists(localPath) && fs::remove(Find(localPath));
}

bool FileStorage::RemoveDirectory(std::string_view localPath, bool isRecursive) {
  const fs::path path = Find(localPath);
  const std::lock_guard lock(_folder->Lock);
  if (!fs::is_directory(path)) return false;
  return isRecursive ? fs::remove_all(path) > 0 : fs::remove(path);
}

bool FileStorage::MoveFile(std::string_view source, std::string_view destination, bool overwrite) {
  const fs::path from = Find(source), to = Find(destination);
  if (from.empty() || to.empty()) return false;
  const std::lock_guard lock(_folder->Lock);
  std::error_code error;
  if (!fs::is_regular_file(from, error) || (fs::exists(to, error) && !overwrite)) return false;
  fs::create_directories(to.parent_path(), error);
  fs::rename(from, to, error);
  return !error;
}

}  // namespace Ostrel::Vantic
