#include "console/CSRManager.h"

#include <gmock/gmock.h>

#include <thread>

#include "console/CSR.h"
#include "console/CSRCommandProcessor.h"
#include "driver/TestClock.h"
#include "engine/content/Content.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/text/Fill.h"
#include "foundation/types/Describe.h"
#include "storage/SecureFile.h"
#include "tests/support/LogLines.h"

namespace qorv {
namespace {

struct CSRManagerTest : testing::Test {
  CSRManagerTest() {
    Content::SetFolder("content");
    FolderPaths paths{Folders::Files(), Folders::Cache(), Folders::Files() + "/data", "", Folders::Application()};
    Folders::Set(paths);
    Files::MakeFolders(Folders::Data());
  }
  static void Write(const std::string& a_bytes) {
    Files::Replace(Folders::Data() + "/" + CSRManager::CSR_CONFIG_FILE_NAME, a_bytes);
  }

  TestClock clock;
  LogLines lines{LogLevel::Status};
};

TEST_F(CSRManagerTest, DestroysItselfUnlessEnabledByFile) {
  std::string told = "CSRConfig finished - CSRFileExists[No] CSREnabled[False] CommandCount[0]";
  for (const char* text :
       {"", "<Config><Enabled>false</Enabled></Config>", "<Config/>", "<Config><Enabled>yes</Enabled></Config>",
        "<Other><Enabled>true</Enabled></Other>", "<Config><Enabled>true"}) {
    if (*text) Write(text);
    const size_t before = lines.Count(told);
    const CSRManager* manager = CSRManager::Instance();
    EXPECT_FALSE(manager && manager->CSREnabled());
    EXPECT_EQ(lines.Count(told), before + 1) << text;
    EXPECT_TRUE(CSRCommandProcessor::CommandMap().empty());
    TestClock::Frames(1);
    EXPECT_FALSE(CSRManager::HasInstance()) << text;
    told = "CSRConfig finished - CSRFileExists[Yes] CSREnabled[False] CommandCount[0]";
  }
}

TEST_F(CSRManagerTest, IsEnabledByPlainFile) {
  Write("<Config>\n <Enabled> 1 </Enabled></Config>");
  ASSERT_TRUE(CSRManager::Get().CSREnabled());
  TestClock::Frames(1);
  EXPECT_TRUE(CSRManager::HasInstance());
  EXPECT_EQ(lines.Count(Fill("CSRFileExists[Yes] CSREnabled[True] CommandCount[{0}]",
                             CSRCommandProcessor::CommandMap().size())),
            1U);
}

TEST_F(CSRManagerTest, IsEnabledByEncryptedFile) {
  Write(*SecureFile::Encode("<Config><Enabled>true</Enabled></Config>"));
  EXPECT_TRUE(CSRManager::Get().CSREnabled());
}

}  // namespace
}  // namespace qorv
