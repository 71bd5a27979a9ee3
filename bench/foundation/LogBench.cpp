/*
 * Compares a log line that falls below the level of the only sink with one that reaches it. Both
 * benchmarks run the same loop on the same channel and report the time and the allocations per
 * line. The sink merely counts bytes, so no output device affects the result.
 */
#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "foundation/logging/Logger.h"

namespace qorv {
namespace {

class CountingSink final : public log::Reactor {
 public:
  CountingSink() : Reactor("Counting", LogLevel::Warning) {}
  size_t bytes = 0;

 protected:
  void Write(const log::LevelSetting&, const LogSubSystem&, const log::Record& a_record) override {
    bytes += a_record.Length();
  }
  bool OnActivate() override { return true; }
  bool OnDeactivate() override { return true; }
  bool IsSupported() const override { return true; }
};

LogSubSystem& Channel() {
  // The setup runs once, on the first call, and serves both benchmarks.
  static LogSubSystem& channel = []() -> LogSubSystem& {
    if (Ref<log::Reactor> device = Logger::FindReactor("LogDebug")) device->Uninstall();
    LogSubSystem& made = LogSubSystem::Create("Bench");
    log::Final(made.Status() + "");  // creates the default sinks, which are removed next
    Logger::UninstallAllReactors();
    // Must come after the removal of all sinks, which would take this one away as well.
    Logger::InstallReactor(New<CountingSink>());
    return made;
  }();
  return channel;
}

void WriteLines(benchmark::State& a_state, LogLevel a_level) {
  LogSubSystem& channel = Channel();
  // Taken after Channel(), so that the allocations of the setup do not count.
  const size_t before = Allocations();
  for (auto _ : a_state) log::Final(channel.Log(a_level) + "unit " + 17 + " has " + 2.5f + " left");
  a_state.SetItemsProcessed(a_state.iterations());
  a_state.counters["allocations"] =
      benchmark::Counter(static_cast<double>(Allocations() - before), benchmark::Counter::kAvgIterations);
}

void DisabledLogLine(benchmark::State& a_state) {
  WriteLines(a_state, LogLevel::Status);
}
BENCHMARK(DisabledLogLine);

void EnabledLogLine(benchmark::State& a_state) {
  WriteLines(a_state, LogLevel::Error);
}
BENCHMARK(EnabledLogLine);

}  // namespace
}  // namespace qorv
