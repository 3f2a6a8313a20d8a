#include "framework/services/storage/file_storage.h"

#include <gtest/gtest.h>

#include <fstream>
#include <thread>

#include "framework/core/kernel/process_state.h"
#include "framework/services/storage/remove_file.h"
#include "platform/device/host.h"
#include "platform/device/log.h"
#include "tests/support/platform/locked_folder.h"

namespace Ostrel::Vantic {
namespace {

namespace fs = std::filesystem;

using Files = std::vector<std::string>;

struct FileStorageTest : testing::Test {
  Platform::Runtime Runtime;
  const fs::path Root = Platform::Host::Current().Device().PersistentDataFolder;
  FileStorage Storage{Root};
};

TEST_F(FileStorageTest, KeepsFilesInItsFolder) {
  Storage.SaveFile("anr/deep/report", "text");
  const std::string path = (Root / "anr/deep/report").string();
  EXPECT_EQ(Storage.GetAbsolutePath("anr/deep/report"), path);
  EXPECT_EQ(Storage.LoadText(path), "text");
  Storage.SaveFile("anr/deep/report", std::vector<uint8_t>{0, 255}, Safety::PowerCut);
  EXPECT_EQ(Storage.LoadFile("anr/deep/report"), (std::vector<uint8_t>{0, 255}));

  EXPECT_EQ(Storage.GetAllFilesInDirectory("anr", true), Files{path});
  EXPECT_EQ(Storage.GetAllFilesInDirectory("anr", false), Files());
  EXPECT_EQ(Storage.GetAllFilesInDirectory("nowhere", true), Files());

  EXPECT_FALSE(Storage.MoveFile("nowhere", "anr/x", true));
  Storage.SaveFile("old", "old");
  EXPECT_FALSE(Storage.MoveFile("old", "anr/deep/report", false));
  EXPECT_TRUE(Storage.MoveFile("old", "anr/deep/report", true));
  EXPECT_EQ(Storage.LoadText("anr/deep/report"), "old");
  EXPECT_FALSE(Storage.FileExists("old"));

  EXPECT_THROW(Storage.RemoveDirectory("anr", false), fs::filesystem_error);
  EXPECT_TRUE(Storage.RemoveDirectory("anr", true));
  EXPECT_FALSE(Storage.RemoveDirectory("anr", true));
  EXPECT_FALSE(Storage.RemoveFile("anr/deep/report"));
}

TEST_F(FileStorageTest, MissingFilesHaveNoContent) {
  EXPECT_EQ(Storage.LoadText("missing"), std::nullopt);
  EXPECT_THROW(Storage.LoadFile("missing"), fs::filesystem_error);
  Storage.SaveFile("", "text");
  EXPECT_EQ(Storage.GetAllFilesInDirectory("", true), Files());
  EXPECT_EQ(Storage.LoadFile(""), std::vector<uint8_t>());
  std::ofstream(Root / "marked") << "\uFEFFtext";
  EXPECT_EQ(Storage.LoadText("marked"), "text");
}

TEST_F(FileStorageTest, FilesOutsideTheFolderAreRejected) {
  const fs::path outside = Root.string() + "-outside";
  std::ofstream(outside) << "secret";
  for (const std::string& path :
       {outside.string(), "../" + outside.filename().string(),
        "a/../../" + outside.filename().string(), std::string("a\0b", 3)}) {
    EXPECT_EQ(Storage.GetAbsolutePath(path), "") << path;
    EXPECT_FALSE(Storage.FileExists(path));
    EXPECT_EQ(Storage.LoadText(path), std::nullopt);
    EXPECT_FALSE(Storage.RemoveFile(path));
    EXPECT_FALSE(Storage.RemoveDirectory(path, true));
    EXPECT_FALSE(Storage.MoveFile(path, "here", true));
    EXPECT_THROW(Storage.SaveFile(path, "x"), fs::filesystem_error);
  }
  EXPECT_TRUE(fs::remove(outside));
}

TEST_F(FileStorageTest, AFileThatCantBeDeletedIsLogged) {
  std::vector<std::string> log;
  const auto lines = Platform::Log::Listen([&](auto line, auto, auto) { log.emplace_back(line); });
  Storage.SaveFile("folder/file", "text");
  {
    const LockedFolder folder(Root / "folder");
    EXPECT_THROW(Storage.RemoveFile("folder/file"), fs::filesystem_error);
    EXPECT_FALSE(TryRemoveFile(Storage, "folder/file"));
    EXPECT_EQ(
        log, Files{"Can't delete a file in " + (Root / "folder").string() + ": Permission denied"});
  }
  EXPECT_TRUE(TryRemoveFile(Storage, "folder/file"));
  EXPECT_TRUE(TryRemoveFile(Storage, "folder/file")) << "there is none now";
}

TEST_F(FileStorageTest, AFailedSaveLeavesNothingBehind) {
  Storage.SaveFile("file", "old");
  EXPECT_THROW(Storage.SaveFile("file/below", "new"), fs::filesystem_error);
  EXPECT_EQ(Storage.LoadText("file"), "old");
  EXPECT_EQ(Storage.GetAllFilesInDirectory("", true), Files{(Root / "file").string()});

  FileStorage impossible(Root / "file");
  EXPECT_THROW(impossible.SaveFile("below", "new"), fs::filesystem_error);
}

TEST_F(FileStorageTest, UnfinishedFilesAreDeletedByTheNextProcess) {
  std::ofstream(Root / "unfinished/7") << "half a fi";
  { const FileStorage nextRun(Root); }
  EXPECT_TRUE(Storage.FileExists("unfinished/7"))
      << "a background job may still be writing this file";
  Kernel::ProcessState::Reset();
  const FileStorage nextProcess(Root);
  EXPECT_FALSE(Storage.FileExists("unfinished/7"));
}

TEST_F(FileStorageTest, ReadersNeverSeeIncompleteFiles) {
  const std::string texts[] = {std::string(100'000, 'a'), std::string(200'000, 'b')};
  Storage.SaveFile("file", texts[0]);
  FileStorage other(Root.string() + "/");
  std::jthread writer([&](const std::stop_token& stop) {
    for (int i = 0; !stop.stop_requested(); ++i)
      other.SaveFile("file", texts[i % 2]);
  });
  for (int i = 0; i < 200; ++i) {
    const auto text = Storage.LoadText("file");
    ASSERT_TRUE(text == texts[0] || text == texts[1]);
  }
}

}  // namespace
}  // namespace Ostrel::Vantic
