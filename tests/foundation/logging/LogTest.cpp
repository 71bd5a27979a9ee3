#include "foundation/logging/Log.h"

#include <gtest/gtest.h>

#include "foundation/logging/LogExtensions.h"
#include "foundation/logging/LogRecord.h"
#include "foundation/logging/Logger.h"
#include "foundation/logging/TextFileReactor.h"

namespace qorv {
namespace {

class Sink final : public log::Reactor {
 public:
  Sink(std::string a_name, LogLevel a_level) : Reactor(std::move(a_name), a_level) {}
  std::vector<std::string> lines;
  std::function<void()> onWrite;

 protected:
  void Write(const log::LevelSetting&, const LogSubSystem&, const log::Record& a_record) override {
    lines.push_back(a_record.GetString());
    if (onWrite) onWrite();
  }
  bool OnActivate() override { return false; }  // lines must arrive even though this returns false
  bool OnDeactivate() override { return true; }
  bool IsSupported() const override { return true; }
};

struct LogTest : testing::Test {
  Ref<Sink> Install(const char* a_name, LogLevel a_level) {
    Ref<Sink> sink = New<Sink>(a_name, a_level);
    EXPECT_FALSE(Logger::InstallReactor(sink));
    return sink;
  }
  using Lines = std::vector<std::string>;
};

TEST_F(LogTest, AppliesChannelFilterOfOneSinkToAll) {
  LogSubSystem& pool = LogSubSystem::Create("Pool", LogLevel::All);
  Ref<Sink> a = Install("A", LogLevel::Status);
  Ref<Sink> b = Install("B", LogLevel::Status);
  a->AddFilter("Pool", LogLevel::Warning);

  log::Final(pool.Status() + "half full");
  log::Final(pool.Warning() + "full " + 3);

  EXPECT_EQ(a->lines, Lines{"[WARN] Pool: full 3"});
  EXPECT_EQ(b->lines, a->lines);
  // LogLevel::All removes the filter for the channel.
  a->AddFilter(LogLevel::All, {&pool});
  log::Final(pool.Status() + "empty");
  EXPECT_EQ(b->lines.size(), 2u);
  EXPECT_EQ(a->lines.size(), 2u);
}

TEST_F(LogTest, RemovesFilterByChannelName) {
  Ref<Sink> sink = Install("Names", LogLevel::Status);
  LogSubSystem& channel = LogSubSystem::Create("Two Words");
  sink->AddFilter("Two Words", LogLevel::Abort);
  log::Final(channel.Status() + "no");
  sink->RemoveFilter("Two Words");
  log::Final(channel.Status() + "yes");
  EXPECT_EQ(sink->lines, Lines{"[STAT] Two Words: yes"});
}

TEST_F(LogTest, AppliesFilterToChannelCreatedLater) {
  Ref<Sink> sink = Install("Late", LogLevel::None);
  sink->AddFilterList("Later; Other|", LogLevel::Status);
  LogSubSystem& later = LogSubSystem::Create("Later");
  log::Final(later.DebugLow() + "no");
  log::Final(later.Status() + "yes");
  log::Final(LogSubSystem::Create("Third").Abort() + "no");
  EXPECT_EQ(sink->lines, Lines{"[STAT] Later: yes"});
  sink->Uninstall();
  EXPECT_EQ(Logger::FindReactor("Late"), nullptr);
}

TEST_F(LogTest, AppendsValuesAsTextAndIgnoresNull) {
  Ref<Sink> sink = Install("Pieces", LogLevel::All);
  LogSubSystem& channel = LogSubSystem::Create("");
  EXPECT_EQ(channel.Name, "Unknown");
  const char* none = nullptr;
  log::Final(channel.Log(LogLevel::All) + -5 + ' ' + 0.5f + " " + true + none + std::optional<int>() +
             std::optional<int>(7) + Ref<Object>() + LogLevel::Status + static_cast<LogLevel>(7));
  log::Final(channel.Error() + none);                // null adds no text, so nothing is written
  log::Final(channel.ErrorAssert(true) + "unseen");  // not written, because the condition holds
  log::Final(channel.Log(LogLevel::None) + "unseen");
  try {
    try {
      throw std::runtime_error("inner");
    } catch (...) {
      std::throw_with_nested(std::logic_error("outer"));
    }
  } catch (const std::logic_error& error) {
    log::Final(channel.ErrorAssert(false) + error);
  }
  EXPECT_EQ(sink->lines,
            (Lines{"[ALL ] Unknown: -5 0.5 True7Status7", "[ERRO] Unknown: outer\n---- Inner exception ----inner\n"}));
}

TEST_F(LogTest, FormatsOnlyAcceptedLines) {
  Ref<Sink> sink = Install("Formats", LogLevel::Status);
  LogSubSystem& channel = LogSubSystem::Create("Formats of towns", LogLevel::Status);
  log::Final(channel.Trace() + LogFormat("{7}"));  // an invalid format, which would throw if it were used
  log::Final(channel.Status() + LogFormat("{0} of {1:x}", std::string("town"), 255) + CallStack());
  EXPECT_EQ(sink->lines, Lines{"[STAT] Formats of towns: town of ff"});
}

TEST_F(LogTest, AllowsLoggingAndUninstallingDuringWrite) {
  LogSubSystem& channel = LogSubSystem::Create("Busy");
  Ref<Sink> first = Install("First", LogLevel::Error);
  Ref<Sink> second = Install("Second", LogLevel::Error);
  first->onWrite = [&] {
    if (first->lines.size() > 1) return;
    log::Final(channel.Error() + "nested");
    second->Uninstall();
  };
  log::Final(channel.Error() + "outer");
  EXPECT_EQ(first->lines, (Lines{"[ERRO] Busy: outer", "[ERRO] Busy: nested"}));
  EXPECT_EQ(second->lines, (Lines{"[ERRO] Busy: nested", "[ERRO] Busy: outer"}));
}

TEST_F(LogTest, WritesCopiedLineOnce) {
  Ref<Sink> sink = Install("Copies", LogLevel::Status);
  const LogSubSystem& channel = LogSubSystem::Create("Copied");
  log line = channel.Status() + "once";
  log copy = line, given = line;
  log::Final(line);
  log::Final(copy);
  given.Dispose();
  line.Dispose();
  const log one = channel.Status() + "one", two = channel.Status() + "two";
  log::Final(one);
  log::Final(two);
  EXPECT_EQ(sink->lines, (Lines{"[STAT] Copied: once", "[STAT] Copied: one", "[STAT] Copied: two"}));
}

TEST_F(LogTest, UnregistersSinkWhoseConstructorThrows) {
  struct Broken final : log::Reactor {
    Broken() : Reactor("Broken", LogLevel::All) {
      Activate();
      throw std::runtime_error("no folder");
    }
    void Write(const log::LevelSetting&, const LogSubSystem&, const log::Record&) override {}
    bool OnActivate() override { return true; }
    bool OnDeactivate() override { return true; }
    bool IsSupported() const override { return true; }
  };
  Ref<Sink> sink = Install("Sound", LogLevel::Status);
  EXPECT_THROW(New<Broken>(), std::runtime_error);
  EXPECT_EQ(Logger::FindReactor("Broken"), nullptr);
  log::Final(LogSubSystem::Create("Broken").Status() + "heard");
  EXPECT_EQ(sink->lines, Lines{"[STAT] Broken: heard"});
}

TEST_F(LogTest, FormatsRecordsInFixedColumns) {
  struct Case {
    const char* channel;
    LogLevel level;
    const char* end;
  };
  for (const Case& c : {Case{"WorldMapClientManager", LogLevel::Status, "[STAT] WorldMapClientM text"},
                        Case{"Abc", LogLevel::All, "[????] Abc             text"}}) {
    const std::string line = LogRecord(c.channel, c.level, "text").ToString();
    EXPECT_EQ(line.substr(18), c.end);
    EXPECT_EQ(line[17], ' ');
  }
}

TEST_F(LogTest, FormatsStackTraces) {
  const std::vector<StackFrame> frames = {{"Space", "Town", "Build", {"int", "text"}, "/src/Town.cpp", 12},
                                          {"", "", "hidden", {}, "", 0},
                                          {"", "Town", ".ctor", {}, "", 0}};
  EXPECT_EQ(Logger::GetStackTrace(frames, true, false), "Build (at Town.cpp:12) | Town:.ctor | ");
  EXPECT_EQ(Logger::GetStackTrace(frames, false, true),
            "Space.Town:Build(int, text) (at /src/Town.cpp:12)\nTown:.ctor()\n");
}

TEST_F(LogTest, MapsLevelsToColours) {
  EXPECT_EQ(HardCopyLog::GetColor(LogLevel::DebugMed), Color(0.5f, 0.5f, 0.5f));
  EXPECT_EQ(HardCopyLog::GetColor(LogLevel::Status), Color(1, 1, 1));
  EXPECT_EQ(HardCopyLog::GetColor(LogLevel::Abort), HardCopyLog::GetColor(LogType::Error));
}

}  // namespace
}  // namespace qorv
