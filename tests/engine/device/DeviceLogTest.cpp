/*
 * Checks the format of a log line, the access rights of the file and its rotation at a limit of
 * 300 bytes. The steps build on each other: the first line written must be found again at the
 * start of the rotated file.
 */
#include "engine/device/DeviceLog.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Log.h"

namespace qorv {

using testing::MatchesRegex;

TEST(DeviceLogTest, WritesTimeAndThreadAndRotatesFile) {
  const std::string path = DeviceLog::PathIn(Folders::Files());
  DeviceLog::Open(path, 300);
  log::Final(LogSubSystem::Create("Test").Error() + "the bridge is out");
  const std::string first = Files::Read(path);
  EXPECT_THAT(first, MatchesRegex("[0-9-]+ [0-9:.]+Z [0-9]+ .ERRO. Test: the bridge is out\n"));
  struct stat facts = {};
  ASSERT_EQ(::stat(path.c_str(), &facts), 0);
  // Only the owner may read and write the file.
  EXPECT_EQ(facts.st_mode & 0777, 0600u);

  DeviceLog::Open(path, 300);  // the next start appends to the file
  for (int i = 0; i < 10; ++i) DeviceLog::Write("Qorv", "line " + std::to_string(i));
  DeviceLog::Close();
  const std::string before = Files::Read(path + ".old"), now = Files::Read(path);
  // The old file still starts with the line from before the second Open, so reopening did not
  // empty it.
  EXPECT_TRUE(before.starts_with(first)) << before;
  EXPECT_TRUE(now.ends_with("line 9\n")) << now;
  EXPECT_LE(before.size(), 300u);
  EXPECT_LE(now.size(), 300u);
}

}  // namespace qorv
