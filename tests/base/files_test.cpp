/*
 * Checks that files are read whole or in part, and that replacing one either succeeds completely
 * or leaves the old content. Each test works in a folder of its own process, which is removed at
 * the end.
 */
#include "base/files.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>

#include "base/read_file.h"

namespace Base {
namespace {

namespace fs = std::filesystem;

class FilesTest : public testing::Test {
 protected:
  ~FilesTest() override { fs::remove_all(_folder); }

  void Replace(std::string_view text) { ReplaceFile(_path, std::as_bytes(std::span(text))); }
  std::string Read() const { return ReadText(_path); }
  // Counts everything beside the file, so a temporary file left behind would show up.
  std::size_t FileCount() const {
    return std::distance(fs::directory_iterator(_path.parent_path()), fs::directory_iterator());
  }

  fs::path _folder = fs::path(testing::TempDir()) / ("files_" + std::to_string(getpid()));
  // Nothing here creates the folder "below", so the first Replace also relies on ReplaceFile to
  // make it.
  fs::path _path = _folder / "below" / "file";
};

TEST_F(FilesTest, ReadsAWholeFileOrItsBeginning) {
  // The length is given because the text would otherwise end at the zero byte.
  constexpr std::string_view content("a\0b\n", 4);
  Replace(content);
  EXPECT_EQ(ReadText(_path), content);
  EXPECT_EQ(ReadBytes(_path, 2), std::vector<std::uint8_t>({'a', 0}));
  EXPECT_THROW(ReadText(_path.parent_path()), fs::filesystem_error);
  fs::remove(_path);
  EXPECT_THROW(ReadBytes(_path), fs::filesystem_error);
}

TEST_F(FilesTest, AFileIsReplacedAsAWhole) {
  Replace("the first text");
  Replace("second");
  EXPECT_EQ(Read(), "second");
  EXPECT_EQ(FileCount(), 1);
  struct stat status {};
  ASSERT_EQ(stat(_path.c_str(), &status), 0);
  // Only the owner may read and write the file.
  EXPECT_EQ(status.st_mode & 0777, 0600);
}

TEST_F(FilesTest, AFailedWriteKeepsTheOldFile) {
  Replace("old");
  // Limits the size of files, to simulate a full disk.
  rlimit before{};
  getrlimit(RLIMIT_FSIZE, &before);
  // Lowers just the soft limit, since a process without privileges can't raise its hard limit
  // again.
  const rlimit small{1000, before.rlim_max};
  // Exceeding the limit sends this signal, which would end the process by default. Ignored, it
  // lets the write fail with an error.
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &small);
  EXPECT_THROW(Replace(std::string(5000, 'x')), fs::filesystem_error);
  setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);
  EXPECT_EQ(Read(), "old");
  EXPECT_EQ(FileCount(), 1);

  fs::remove(_path);
  // A folder that isn't empty can't be replaced by a file. It is then the one entry that is
  // counted.
  fs::create_directories(_path / "full");
  EXPECT_THROW(Replace("new"), fs::filesystem_error);
  EXPECT_EQ(FileCount(), 1);
}

}  // namespace
}  // namespace Base
