#include "platform/device/settings_store.h"

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

#include <cerrno>
#include <charconv>
#include <iterator>
#include <optional>
#include <system_error>

#include "base/files.h"
#include "platform/device/log.h"

namespace Platform {
namespace {

// A line is its checksum, the kind of its value, the key and the value, with tabs between them.
constexpr char textKind = 't', integerKind = 'i', floatKind = 'f', deletedKind = '-';
constexpr size_t checksumSize = 8;
constexpr size_t freeGrowth = 64 * 1024;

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
    if (escaped[i] != '\\' || i + 1 == escaped.size()) {
      text += escaped[i];
      continue;
    }
    const char c = escaped[++i];
    text += c == 'n' ? '\n' : c == 't' ? '\t' : c;
  }
  return text;
}

template <class Number>
std::string ToText(Number number) {
  char text[32];
  return {text, std::to_chars(text, std::end(text), number).ptr};
}

template <class Number>
bool Parse(std::string_view text, Number& number) {
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  return error == std::errc() && end == text.data() + text.size();
}

std::string Checksum(std::string_view text) {
  const auto sum = crc32(0, reinterpret_cast<const Bytef*>(text.data()), text.size());
  std::string digits(checksumSize, '0');
  char shortest[checksumSize];
  const char* const end = std::to_chars(shortest, std::end(shortest), sum, 16).ptr;
  digits.replace(checksumSize - (end - shortest), std::string::npos, shortest, end - shortest);
  return digits;
}

std::string MakeLine(char kind, std::string_view key, std::string_view value) {
  const std::string content =
      std::string(1, kind).append("\t").append(Escape(key)).append("\t").append(Escape(value));
  return Checksum(content).append("\t").append(content).append("\n");
}

std::string MakeLine(std::string_view key, const std::variant<std::string, int32_t, float>& value) {
  if (const auto* text = std::get_if<std::string>(&value)) return MakeLine(textKind, key, *text);
  if (const auto* integer = std::get_if<int32_t>(&value)) {
    return MakeLine(integerKind, key, ToText(*integer));
  }
  return MakeLine(floatKind, key, ToText(std::get<float>(value)));
}

bool WriteAll(int file, std::string_view text) {
  while (!text.empty()) {
    const ssize_t written = write(file, text.data(), text.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    text.remove_prefix(written);
  }
  return true;
}

// A missing file reads as an empty one.
std::optional<std::string> ReadFile(const std::filesystem::path& path) {
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return errno == ENOENT ? std::optional<std::string>("") : std::nullopt;
  std::string text;
  char block[16 * 1024];
  ssize_t size = 0;
  while ((size = read(file, block, sizeof(block))) > 0)
    text.append(block, size);
  close(file);
  return size == 0 ? std::optional(std::move(text)) : std::nullopt;
}

}  // namespace

SettingsStore::SettingsStore(std::filesystem::path file) : _path(std::move(file)) {
  std::error_code error;
  if (_path.has_parent_path()) std::filesystem::create_directories(_path.parent_path(), error);
  const auto text = ReadFile(_path);
  if (!text) {
    Fail("read", errno);
    _path.clear();  // what can't be read must not be replaced either
    return;
  }
  if (!ReadLines(*text)) {
    Replace();
    return;
  }
  _fileSize = text->size();
  _neededSize = AllLines().size();
  Open();
}

SettingsStore::~SettingsStore() {
  Close();
}

bool SettingsStore::Has(std::string_view key) const {
  const std::lock_guard lock(_mutex);
  return _entries.contains(key);
}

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

float SettingsStore::GetFloat(std::string_view key, float otherwise) const {
  const std::lock_guard lock(_mutex);
  const auto* value = Find<float>(key);
  return value ? *value : otherwise;
}

void SettingsStore::SetText(std::string_view key, std::string_view value) {
  Set(key, std::string(value));
}

void SettingsStore::SetInteger(std::string_view key, int32_t value) {
  Set(key, value);
}

void SettingsStore::SetFloat(std::string_view key, float value) {
  Set(key, value);
}

void SettingsStore::Set(std::string_view key, Value value) {
  const std::lock_guard lock(_mutex);
  const auto entry = _entries.find(key);
  if (entry == _entries.end()) {
    _entries.emplace(key, value);
  } else if (entry->second == value) {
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
  Append(MakeLine(deletedKind, key, ""));
}

void SettingsStore::DeleteAll() {
  const std::lock_guard lock(_mutex);
  _entries.clear();
  Replace();
}

void SettingsStore::Save() {
  const std::lock_guard lock(_mutex);
  if (_isSaved || _path.empty()) return;
  if (_file < 0) return Replace();
  if (fdatasync(_file) != 0) return Fail("save", errno);
  _isSaved = true;
}

// Whether new lines can simply follow these.
bool SettingsStore::ReadLines(std::string_view text) {
  bool isWhole = true;
  while (!text.empty()) {
    const size_t end = text.find('\n');
    isWhole = ReadLine(text.substr(0, end)) && end != std::string_view::npos && isWhole;
    text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);
  }
  return isWhole;
}

bool SettingsStore::ReadLine(std::string_view line) {
  if (line.size() < checksumSize + 3 || line[checksumSize] != '\t') return false;
  const std::string_view content = line.substr(checksumSize + 1);
  const size_t keyEnd = content.find('\t', 2);
  if (line.substr(0, checksumSize) != Checksum(content) || keyEnd == std::string::npos) {
    return false;
  }
  const std::string key = Unescape(content.substr(2, keyEnd - 2));
  const std::string_view value = content.substr(keyEnd + 1);
  int32_t integer = 0;
  float number = 0;
  switch (content[0]) {
    case textKind:
      _entries[key] = Unescape(value);
      return true;
    case integerKind:
      if (!Parse(value, integer)) return false;
      _entries[key] = integer;
      return true;
    case floatKind:
      if (!Parse(value, number)) return false;
      _entries[key] = number;
      return true;
    case deletedKind:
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

void SettingsStore::Append(const std::string& line) {
  _isSaved = false;
  if (_path.empty()) return;
  if (_file < 0 || _fileSize + line.size() > 2 * _neededSize + freeGrowth) return Replace();
  if (!WriteAll(_file, line)) {
    Fail("write", errno);
    Close();  // half a line may stand there now: the next change writes a new file
    return;
  }
  _fileSize += line.size();
}

void SettingsStore::Replace() {
  _isSaved = false;
  if (_path.empty()) return;
  Close();
  const std::string text = AllLines();
  try {
    Base::ReplaceFile(_path, std::as_bytes(std::span(text)));
  } catch (const std::filesystem::filesystem_error& error) {
    return Fail("replace", error.code().value());
  }
  _fileSize = _neededSize = text.size();
  _isSaved = true;
  _hasFailed = false;
  Open();
}

void SettingsStore::Open() {
  _file = open(_path.c_str(), O_WRONLY | O_APPEND | O_CREAT | O_CLOEXEC, 0600);
  if (_file < 0) Fail("open", errno);
}

void SettingsStore::Close() {
  if (_file >= 0) close(std::exchange(_file, -1));
}

// Told once: the entries stay in memory, and every later change tries again.
void SettingsStore::Fail(std::string_view what, int error) {
  if (std::exchange(_hasFailed, true)) return;
  Log::Warning("Can't " + std::string(what) + " the settings in " + _path.string() + ": " +
               std::generic_category().message(error));
}

}  // namespace Platform
