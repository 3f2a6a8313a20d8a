/*
 * Keeps the settings in a map and appends each change as a line, first to a copy of the file and
 * then to the file itself. The constructor replays these lines and turns to the copy if the file
 * is damaged or cut. Save flushes the lines to disk, or replaces both files by compact new ones if
 * appending has failed or the file has grown too long. _mutex guards the entries and the state of
 * the files. _saving is locked before it and keeps saves apart, so that settings can be read and
 * changed during a slow flush.
 */
#include "platform/device/settings_store.h"

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

#include <cerrno>
#include <charconv>
#include <iterator>
#include <optional>
#include <system_error>
#include <utility>

#include "base/files.h"
#include "base/read_file.h"
#include "platform/device/log.h"

namespace Platform {
namespace {

// A line is its checksum, the kind of its value, the key and the value, with tabs between them.
constexpr char kTextKind = 't', kIntegerKind = 'i', kDeletedKind = '-';
constexpr size_t kChecksumSize = 8;
// The file is rewritten once it exceeds twice its compact size plus this allowance: with 10,000
// needed bytes, above 85,536.
constexpr size_t kFreeGrowth = 64 * 1024;

// Leaves no raw tab or newline, so ReadLine and ReadLines can split at them. Backslashes are
// escaped too, or Unescape would take a backslash and an "n" in the original text for a newline.
std::string Escape(std::string_view text) {
  std::string escaped;
  escaped.reserve(text.size());
  for (const char c : text) {
    switch (c) {
      case '\\':
        escaped += "\\\\";
        break;
      case '\n':
        escaped += "\\n";
        break;
      case '\t':
        escaped += "\\t";
        break;
      default:
        escaped += c;
    }
  }
  return escaped;
}

std::string Unescape(std::string_view escaped) {
  std::string text;
  text.reserve(escaped.size());
  for (size_t i = 0; i < escaped.size(); ++i) {
    // A lone backslash at the end escapes nothing and is kept.
    if (escaped[i] != '\\' || i + 1 == escaped.size()) {
      text += escaped[i];
      continue;
    }
    const char c = escaped[++i];
    text += c == 'n' ? '\n' : c == 't' ? '\t' : c;
  }
  return text;
}

bool Parse(std::string_view text, int32_t& number) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number must fill the whole text: "12x", an empty text and a value beyond 32 bits all fail.
  return error == std::errc() && end == text.data() + text.size();
}

std::string Checksum(std::string_view text) {
  const auto sum = crc32(0, reinterpret_cast<const Bytef*>(text.data()), text.size());
  std::string digits(kChecksumSize, '0');
  char shortest[kChecksumSize];
  const char* const end = std::to_chars(shortest, std::end(shortest), sum, 16).ptr;
  // to_chars writes no leading zeros, so its digits go to the right end of eight zeros: 1a2b
  // becomes 00001a2b.
  digits.replace(kChecksumSize - (end - shortest), std::string::npos, shortest, end - shortest);
  return digits;
}

std::string MakeLine(char kind, std::string_view key, std::string_view value) {
  const std::string content =
      std::string(1, kind).append("\t").append(Escape(key)).append("\t").append(Escape(value));
  return Checksum(content).append("\t").append(content).append("\n");
}

std::string MakeLine(std::string_view key, const std::variant<std::string, int32_t>& value) {
  if (const auto* text = std::get_if<std::string>(&value)) return MakeLine(kTextKind, key, *text);
  return MakeLine(kIntegerKind, key, std::to_string(std::get<int32_t>(value)));
}

bool WriteAll(int file, std::string_view text) {
  while (!text.empty()) {
    const ssize_t written = write(file, text.data(), text.size());
    // A signal may interrupt the call before anything is written, and a call may write only part
    // of the text. Both lead to another round.
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    text.remove_prefix(written);
  }
  return true;
}

// Returns the path of the file's copy, to which each line is written first. The copy replaces a
// file that is damaged, truncated or emptied, but not one that was deleted.
std::filesystem::path CopyOf(const std::filesystem::path& path) {
  return path.string() + ".copy";
}

int OpenForChanges(const std::filesystem::path& path) {
  return open(path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);
}

bool AppendTo(const std::filesystem::path& path, std::string_view text) {
  // Without O_CREAT, a missing file gives ENOENT instead of becoming a new file with a single
  // line.
  const int file = open(path.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC);
  // The file is missing if SaveChanges has just moved it to its final path. That isn't a failure.
  if (file < 0) return errno == ENOENT;
  const bool isWritten = WriteAll(file, text);
  close(file);
  return isWritten;
}

// A missing file reads as an empty one.
std::optional<std::string> ReadFile(const std::filesystem::path& path, std::error_code& error) {
  try {
    return Base::ReadText(path);
  } catch (const std::filesystem::filesystem_error& failure) {
    error = failure.code();
    if (error != std::errc::no_such_file_or_directory) return std::nullopt;
    return "";
  }
}

}  // namespace

SettingsStore::SettingsStore(std::filesystem::path file) : _path(std::move(file)) {
  std::error_code error;
  if (_path.has_parent_path()) std::filesystem::create_directories(_path.parent_path(), error);
  // A missing file means that somebody wanted to delete the settings, so the copy is deleted, too.
  if (!std::filesystem::exists(_path, error) && !error) {
    // If the check itself failed, the file may still exist, so the copy is kept.
    std::filesystem::remove(CopyOf(_path), error);
  }
  const auto text = ReadFile(_path, error);
  if (!text) {
    Log::Warning("Can't read the settings in " + _path.string() + ": " + error.message());
    ReadLines(ReadFile(CopyOf(_path), error).value_or(""));
    _path.clear();  // a file that can't be read must not be replaced
    return;
  }
  const std::string copy = ReadFile(CopyOf(_path), error).value_or("");
  const bool isWhole = ReadLines(*text);
  // Lines reach the copy first, so a file that is a shorter beginning of its copy has lost its
  // end, even if all its own lines are valid. An emptied file is found this way, too.
  const bool isCut = copy.size() > text->size() && copy.starts_with(*text);
  if (!isWhole || isCut) {
    const std::filesystem::path aside = _path.string() + ".damaged";
    std::filesystem::copy_file(_path, aside, std::filesystem::copy_options::overwrite_existing,
                               error);
    Log::Warning("The settings in " + _path.string() +
                 " were damaged and have been restored from their copy. " +
                 "The damaged file was kept as " + aside.string());
    // Replace the entries by those of the copy. If the copy is damaged, too, keep the entries that
    // only the damaged file has. A copy whose last line was cut off by a crash doesn't count as
    // damaged.
    const size_t end = copy.rfind('\n') + 1;
    auto damaged = std::exchange(_entries, {});
    // merge adds only missing keys, so the values of the copy win. If the copy has no newline,
    // npos + 1 wraps to 0, nothing is read from it and the entries of the file are kept.
    if (!ReadLines(std::string_view(copy).substr(0, end)) || end == 0) _entries.merge(damaged);
  }
  _fileSize = text->size();
  _neededSize = AllLines().size();
  // Appending may go on only if both files agree. Otherwise _file stays negative, and the Save
  // below writes both anew.
  if (isWhole && copy == *text) {
    _file = OpenForChanges(_path);
    close(OpenForChanges(CopyOf(_path)));
  }
  if (_file >= 0) return;
  _isSaved = false;
  Save();
}

SettingsStore::~SettingsStore() {
  if (_file >= 0) close(_file);
}

bool SettingsStore::Has(std::string_view key) const {
  const std::lock_guard lock(_mutex);
  return _entries.contains(key);
}

// Returns null for a missing key and for a value of the other kind, so both lead to the caller's
// default. The pointer leads into _entries: hold _mutex while using it.
template <class T>
const T* SettingsStore::Find(std::string_view key) const {
  const auto entry = _entries.find(key);
  return entry == _entries.end() ? nullptr : std::get_if<T>(&entry->second);
}

std::string SettingsStore::GetText(std::string_view key, std::string_view otherwise) const {
  const std::lock_guard lock(_mutex);
  const auto* value = Find<std::string>(key);
  return value ? *value : std::string(otherwise);
}

int32_t SettingsStore::GetInteger(std::string_view key, int32_t otherwise) const {
  const std::lock_guard lock(_mutex);
  const auto* value = Find<int32_t>(key);
  return value ? *value : otherwise;
}

void SettingsStore::SetText(std::string_view key, std::string_view value) {
  Set(key, std::string(value));
}

void SettingsStore::SetInteger(std::string_view key, int32_t value) {
  Set(key, value);
}

void SettingsStore::Set(std::string_view key, Value value) {
  const std::lock_guard lock(_mutex);
  const auto entry = _entries.find(key);
  if (entry == _entries.end()) {
    _entries.emplace(key, value);
  } else if (entry->second == value) {
    // Setting an equal value neither lengthens the file nor calls for a save. The integer 1 and
    // the text "1" are not equal.
    return;
  } else {
    entry->second = value;
  }
  Append(MakeLine(key, value));
}

void SettingsStore::Delete(std::string_view key) {
  const std::lock_guard lock(_mutex);
  const auto entry = _entries.find(key);
  if (entry == _entries.end()) return;
  _entries.erase(entry);
  Append(MakeLine(kDeletedKind, key, ""));
}

void SettingsStore::DeleteAll() {
  {
    const std::lock_guard lock(_mutex);
    _entries.clear();
    ++_version;
    // Without this, the deleted values would stay in the old lines and return at the next start.
    _needsNewFile = true;
    _isSaved = false;
  }
  // Called after the block has released _mutex, since SaveChanges locks it itself.
  Save();
}

// Logs outside of the locks, since a log listener may read settings.
void SettingsStore::Save() {
  std::string failure;
  {
    const std::lock_guard saving(_saving);
    try {
      SaveChanges();
      _hasFailed = false;
    } catch (const std::filesystem::filesystem_error& error) {
      // SaveChanges has released _mutex by the time its exception arrives here, so EndNewFile can
      // lock it.
      EndNewFile(false);
      // Of several failures in a row, only the first is reported. A successful save resets this.
      if (!std::exchange(_hasFailed, true)) failure = error.what();
    }
  }
  if (!failure.empty()) Log::Warning("Can't save the settings: " + failure);
}

void SettingsStore::SaveChanges() {
  std::unique_lock lock(_mutex);
  if (_isSaved || _path.empty()) return;
  _isSaved = true;  // later changes wait for the next save
  const bool isNew = _file < 0 || _needsNewFile || _fileSize > 2 * _neededSize + kFreeGrowth;
  if (isNew) BeginNewFile();
  // The loop below can close the duplicate without closing the descriptor that Append uses.
  // Flushing either one flushes the same file.
  const int file = dup(isNew ? _newFile : _file);
  lock.unlock();

  const int copy = open(CopyOf(isNew ? NewPath() : _path).c_str(), O_WRONLY | O_CLOEXEC);
  int error = 0;
  for (const int written : {copy, file}) {
    // A descriptor of -1, from a failed open or dup, fails here and so makes the whole save fail.
    if (fdatasync(written) != 0) error = errno;
    if (written >= 0) close(written);
  }
  if (error != 0) {
    throw std::filesystem::filesystem_error("Can't write", _path,
                                            std::error_code(error, std::generic_category()));
  }
  if (!isNew) return;
  // Both files have been flushed by now, so no unfinished file can replace a good one.
  Base::MoveIntoPlace(CopyOf(NewPath()), CopyOf(_path), Base::Safety::PowerCut);
  Base::MoveIntoPlace(NewPath(), _path, Base::Safety::PowerCut);
  EndNewFile(true);
}

std::filesystem::path SettingsStore::NewPath() const {
  return _path.string() + ".new";
}

// Needs _mutex to be held, so that no change falls between collecting the lines and opening
// _newFile. From then on, Append writes to the new file as well.
void SettingsStore::BeginNewFile() {
  const std::string text = AllLines();
  for (const auto& path : {CopyOf(NewPath()), NewPath()})
    Base::WriteNewFile(path, std::as_bytes(std::span(text)), Base::Safety::EndOfProcess);
  _newFile = OpenForChanges(NewPath());
  _neededSize = text.size();
  _needsNewFile = _newFile < 0;
}

void SettingsStore::EndNewFile(bool isInPlace) {
  const std::lock_guard lock(_mutex);
  // On success the old descriptor is closed, on failure the new one, and _file goes on receiving
  // changes.
  const int closed = isInPlace ? std::exchange(_file, _newFile) : _newFile;
  _newFile = -1;
  if (closed >= 0) close(closed);
  if (isInPlace) {
    // During the save, Append kept adding to the size of the old file, so the new one is measured.
    _fileSize = static_cast<size_t>(lseek(_file, 0, SEEK_END));
  } else {
    _isSaved = false;
    _needsNewFile = true;
  }
}

// Reads all valid lines. Returns whether the text is undamaged, so that new lines can be appended.
bool SettingsStore::ReadLines(std::string_view text) {
  bool isWhole = true;
  while (!text.empty()) {
    const size_t end = text.find('\n');
    // ReadLine comes first in the condition, so that lines after a damaged one are still read. A
    // valid last line without a newline is used, but the text isn't whole: an appended line would
    // run into it.
    isWhole = ReadLine(text.substr(0, end)) && end != std::string_view::npos && isWhole;
    text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
  }
  return isWhole;
}

bool SettingsStore::ReadLine(std::string_view line) {
  if (line.size() < kChecksumSize + 3 || line[kChecksumSize] != '\t') return false;
  const std::string_view content = line.substr(kChecksumSize + 1);
  // Starts behind the kind and its tab. In "t", tab, "name", tab, "Ann", the next tab is at 6, so
  // the key is the 4 characters from 2 on.
  const size_t keyEnd = content.find('\t', 2);
  if (line.substr(0, kChecksumSize) != Checksum(content) || keyEnd == std::string::npos) {
    return false;
  }
  const std::string key = Unescape(content.substr(2, keyEnd - 2));
  const std::string_view value = content.substr(keyEnd + 1);
  int32_t integer = 0;
  switch (content[0]) {
    case kTextKind:
      _entries[key] = Unescape(value);
      return true;
    case kIntegerKind:
      if (!Parse(value, integer)) return false;
      _entries[key] = integer;
      return true;
    case kDeletedKind:
      // Lines are replayed in order, so this removes what earlier lines have set, and a later line
      // may set the key again.
      _entries.erase(key);
      return true;
    default:
      return false;
  }
}

std::string SettingsStore::AllLines() const {
  std::string text;
  for (const auto& [key, value] : _entries)
    text += MakeLine(key, value);
  return text;
}

// A failure may leave half a line in the file. Then the file must be replaced.
void SettingsStore::Append(const std::string& line) {
  ++_version;
  _isSaved = false;
  const auto append = [&](int file, const std::filesystem::path& path) {
    if (file < 0) return;
    const bool isCopied = AppendTo(CopyOf(path), line);
    if (!WriteAll(file, line) || !isCopied) _needsNewFile = true;
  };
  // While a new file is being prepared, both files get the line: the old one stays complete if the
  // save fails, and the new one misses nothing if it succeeds.
  append(_file, _path);
  append(_newFile, NewPath());
  _fileSize += line.size();
}

}  // namespace Platform
