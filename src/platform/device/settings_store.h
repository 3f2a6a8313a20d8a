#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <variant>

namespace Platform {

// Small values that the application keeps between its runs. An entry is a text or an integer, and
// counts as missing if it is read as the other kind. The store may be used from any thread.
//
// Every change is appended to the file at once, a line each, so that a crash costs at most the
// change it interrupts. Lines carry a checksum; a damaged one is left out and harms no other. Once
// the file is mostly outdated lines, the next save replaces it as a whole.
class SettingsStore {
 public:
  // Keeps its entries in memory only.
  SettingsStore() = default;
  // Reads the file if there is one. Its folder is made when needed.
  explicit SettingsStore(std::filesystem::path file);
  SettingsStore(const SettingsStore&) = delete;
  SettingsStore& operator=(const SettingsStore&) = delete;
  ~SettingsStore();

  bool Has(std::string_view key) const;
  // Changes whenever an entry changes, so that values that are read often can be cached.
  uint64_t Version() const { return _version; }

  std::string GetText(std::string_view key, std::string_view otherwise = "") const;
  int32_t GetInteger(std::string_view key, int32_t otherwise = 0) const;

  void SetText(std::string_view key, std::string_view value);
  void SetInteger(std::string_view key, int32_t value);

  void Delete(std::string_view key);
  void DeleteAll();

  // Returns when all changes would survive a power cut. Other threads can use the store in the
  // meantime. After a failure, the entries are still in memory, and the next save tries again.
  void Save();

 private:
  using Value = std::variant<std::string, int32_t>;

  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  using Entries = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;

  template <class T>
  const T* Find(std::string_view key) const;
  void Set(std::string_view key, Value value);

  bool ReadLines(std::string_view text);
  bool ReadLine(std::string_view line);
  std::string AllLines() const;
  void Append(const std::string& line);
  void SaveChanges();
  void BeginNewFile();
  void EndNewFile(bool isInPlace);
  std::filesystem::path NewPath() const;

  std::mutex _saving;         // one save at a time; locked before _mutex
  mutable std::mutex _mutex;  // never held while waiting for the disk
  Entries _entries;
  std::atomic<uint64_t> _version = 1;
  std::filesystem::path _path;
  int _file = -1;
  int _newFile = -1;  // will replace _file; until then, changes are written to both
  size_t _fileSize = 0;
  size_t _neededSize = 0;  // of the file without outdated lines, as last computed
  bool _needsNewFile = false;
  bool _isSaved = true;
  bool _hasFailed = false;
};

}  // namespace Platform
