#include "engine/storage/Preferences.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "tests/support/NewProcess.h"

namespace qorv {
namespace {

std::string StoredIn() {
  return Folders::Files() + "/Preferences";
}

TEST(Preferences, KeepValuesAndTypesAcrossRestarts) {
  InNewProcess([] {
    Preferences::Set("text", "a\tb\nc\\d\re\\t");
    Preferences::Set("ke\ty", "");
    Preferences::Set("whole", -2147483647 - 1);
    Preferences::Set("float", 0.1f);
    Preferences::Set("gone", 1);
    Preferences::Delete("gone");
    EXPECT_TRUE(Preferences::Save());
    Preferences::Set("late", 1);
  });
  EXPECT_EQ(Preferences::Get("text", ""), "a\tb\nc\\d\re\\t");
  EXPECT_EQ(Preferences::Get("ke\ty", "x"), "");
  EXPECT_EQ(Preferences::Get("whole", 0), -2147483647 - 1);
  EXPECT_EQ(Preferences::Get("float", 0.0f), 0.1f);
  EXPECT_FALSE(Preferences::Has("gone"));
  EXPECT_FALSE(Preferences::Has("late")) << "it was never saved";
}

TEST(Preferences, ReturnDefaultForOtherType) {
  Preferences::Set("value", 5);
  EXPECT_EQ(Preferences::Get("value", "none"), "none");
  EXPECT_EQ(Preferences::Get("value", 1.5f), 1.5f);
  Preferences::Set("value", "5");
  EXPECT_EQ(Preferences::Get("value", 7), 7);
  EXPECT_TRUE(Preferences::Has("value"));
}

TEST(Preferences, KeepUnreadableFileAndStartEmpty) {
  for (std::string content :
       {"", "garbage", "preferences 2\ni\ta\t1\n", "preferences 1\ni\ta\tx\n", "preferences 1\ni\n"}) {
    Files::Replace(StoredIn(), content);
    Files::Replace(StoredIn() + ".copy", content);
    InNewProcess([&] {
      EXPECT_FALSE(Preferences::Has("a")) << content;
      Preferences::Set("b", 1);
      EXPECT_TRUE(Preferences::Save());
    });
    EXPECT_EQ(Files::Read(StoredIn() + ".unreadable"), content);
    EXPECT_EQ(Files::Read(StoredIn()), "preferences 1\ni\tb\t1\n");
  }
}

TEST(Preferences, RestoreDamagedOrLostFileFromCopy) {
  for (const bool isLost : {false, true}) {
    InNewProcess([] {
      Preferences::Set("device", "a");
      Preferences::Save();
    });
    isLost ? static_cast<void>(Files::Delete(StoredIn())) : Files::Replace(StoredIn(), "prefer");
    for (int starts = 0; starts < 2; ++starts) {
      InNewProcess([] {
        EXPECT_EQ(Preferences::Get("device", ""), "a");
        EXPECT_TRUE(Preferences::Save());
      });
    }
  }
}

TEST(Preferences, AreSavedAtomically) {
  for (int round = 0; round < 20; ++round) {
    pid_t writer = fork();
    if (writer == 0) {
      for (int i = 0;; ++i) {
        Preferences::Set("first", i);
        Preferences::Set("filler", std::string(20000, 'x'));
        Preferences::Set("second", i);
        Preferences::Save();
      }
    }
    usleep(2000 + 700 * round);
    kill(writer, SIGKILL);
    waitpid(writer, nullptr, 0);
    InNewProcess([] { EXPECT_EQ(Preferences::Get("first", -1), Preferences::Get("second", -1)); });
    EXPECT_FALSE(Files::Exists(StoredIn() + ".unreadable"));
  }
}

}  // namespace
}  // namespace qorv
