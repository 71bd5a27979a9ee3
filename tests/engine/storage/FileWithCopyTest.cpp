#include "engine/storage/FileWithCopy.h"

#include <gtest/gtest.h>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/json/Json.h"
#include "tests/support/NewProcess.h"
#include "tests/support/Syncs.h"

namespace qorv {
namespace {

std::string Path() {
  return Folders::Files() + "/record";
}
std::string Read() {
  return FileWithCopy::Read(Path(), [](const std::string& a_text) { Json::Parse(a_text); });
}

// The child process ends without waiting for its worker.
TEST(FileWithCopy, KilledProcessLosesNothing) {
  for (int i = 1; i <= 5; ++i) {
    InNewProcess([&] {
      FileWithCopy::Replace(Path(), "0");
      FileWithCopy::Replace(Path(), std::to_string(i));
    });
    EXPECT_EQ(Read(), std::to_string(i));
  }
}

TEST(FileWithCopy, ReadsCopyOfDamagedFile) {
  for (const char* value : {"[1]", "[2]", "[3]"}) {
    FileWithCopy::Replace(Path(), value);
    FileWithCopy::WaitForDisk();
    for (const std::string& damaged : {std::string(), std::string(3, '\0'), std::string("[")}) {
      Files::Replace(Path(), damaged);
      EXPECT_EQ(Read(), value);
    }
    Files::Replace(Path(), value);
  }
  Files::Delete(Path());
  EXPECT_THROW(Read(), FileError);
  Files::MakeFolders(Path());  // cannot be read
  EXPECT_EQ(Read(), "[3]");
}

// Until it is synced, a power failure may damage a new file. The copy must then contain the old content.
TEST(FileWithCopy, WaitsForDiskOnlyWithoutCurrentCopy) {
  const auto syncsFor = [](const std::string& a_value) {
    const int before = SyncsOfThisThread();
    FileWithCopy::Replace(Path(), a_value);
    return SyncsOfThisThread() - before;
  };
  EXPECT_EQ(syncsFor("1"), 0) << "there is no old content";
  FileWithCopy::WaitForDisk();
  EXPECT_EQ(syncsFor("2"), 0);
  FileWithCopy::WaitForDisk();
  EXPECT_EQ(Files::Read(FileWithCopy::PathOfCopy(Path())), "2");
  Files::Replace(Path(), "3");
  EXPECT_GT(syncsFor("4"), 0);
}

TEST(FileWithCopy, ReportsErrorsAndKeepsOldContent) {
  FileWithCopy::Replace(Path(), "1");
  FileWithCopy::WaitForDisk();
  Files::MakeFolders(Path() + ".part");  // prevents writing
  EXPECT_THROW(FileWithCopy::Replace(Path(), "2"), FileError);
  EXPECT_EQ(Read(), "1");
}

TEST(FileWithCopy, DeletesBothFiles) {
  for (int i = 0; i < 100; ++i) {
    FileWithCopy::Replace(Path(), "1");
    EXPECT_TRUE(FileWithCopy::Delete(Path())) << "while the copy is written";
    FileWithCopy::WaitForDisk();
    ASSERT_TRUE(Files::List(Folders::Files()).empty()) << i;
  }
  EXPECT_FALSE(FileWithCopy::Delete(Path()));
}

}  // namespace
}  // namespace qorv
